import type { ESTree } from 'vite'

export interface Declaration {
  node: ESTree.TSInterfaceDeclaration | ESTree.TSTypeAliasDeclaration
  file: string
}

/** A type where it is written: in a file, with the types that are passed for its parameters. */
interface Located {
  type: ESTree.TSType
  file: string
  passed?: Record<string, Located | undefined>
}

interface Member {
  isText: boolean
  types: Located[]
}
type Members = Map<string, Member>

/**
 * The texts that a response's records always have, as "", and the shapes of the records in their fields. Ids and
 * numbers such as order numbers are left out: an empty one would look like that of a record.
 */
export interface Shape {
  [field: string]: '' | Shape
}

/** The shape of a response that is declared twice, by different requests. */
export const mergeShapes = (one: Shape = {}, other: Shape = {}): Shape =>
  Object.fromEntries(
    Object.keys({ ...one, ...other }).map((name) => {
      const [first, second] = [one[name], other[name]]
      return [name, first === '' || second === '' ? '' : mergeShapes(first, second)]
    }),
  )

/** Whether a text identifies a record. Numbers of cards do not. */
const isIdentifier = (name: string) => /(id|no|num|number)$/i.test(name) && !/card|^bankNumber$/i.test(name)

/**
 * Reads the types of responses as the compiler would, as far as the API catalogue needs it: the compiler itself takes
 * too long for every start. `declared` finds the type with a name, as seen from a file.
 */
export function readShapes(declared: (name: string, file: string) => Declaration | undefined) {
  /** Replaces type parameters and aliases by the types that they stand for, and encrypted data by its contents. */
  function resolve({ type, file, passed }: Located): Located {
    if (type.type !== 'TSTypeReference' || type.typeName.type !== 'Identifier') return { type, file, passed }
    const { name } = type.typeName
    if (name === 'Encrypted') return resolve({ type: type.typeArguments!.params[0]!, file, passed })
    const own = passed?.[name]
    if (own) return resolve(own)
    const alias = declared(name, file)
    if (alias?.node.type !== 'TSTypeAliasDeclaration') return { type, file, passed }
    return resolve({
      type: alias.node.typeAnnotation,
      file: alias.file,
      passed: parametersOf(alias.node, type, { type, file, passed }),
    })
  }

  const parametersOf = (
    { typeParameters }: ESTree.TSInterfaceDeclaration | ESTree.TSTypeAliasDeclaration,
    reference: { typeArguments?: ESTree.TSTypeParameterInstantiation | null },
    place: Located,
  ) =>
    Object.fromEntries(
      (typeParameters?.params ?? []).map((parameter, at) => {
        const type = reference.typeArguments?.params[at]
        return [parameter.name.name, type && { ...place, type }]
      }),
    )

  /** Returns the fields of a record, or of the records in a list. */
  function membersOf(place: Located): Members {
    const { type, file, passed } = resolve(place)
    const inner = (type: ESTree.TSType) => membersOf({ type, file, passed })
    if (type.type === 'TSArrayType') return inner(type.elementType)
    if (type.type === 'TSParenthesizedType' || type.type === 'TSTypeOperator')
      return inner(type.typeAnnotation)
    if (type.type === 'TSTypeLiteral') return read(type.members, { type, file, passed })
    if (type.type === 'TSIntersectionType') return join(type.types.map(inner), 'some')
    if (type.type === 'TSUnionType')
      return join(
        type.types.map(inner).filter(({ size }) => size),
        'every',
      )
    if (type.type !== 'TSTypeReference' || type.typeName.type !== 'Identifier') return new Map()
    return ofReference(type.typeName.name, type, { type, file, passed })
  }

  function ofReference(
    name: string,
    reference: { typeArguments?: ESTree.TSTypeParameterInstantiation | null },
    place: Located,
  ): Members {
    const [first, second] = reference.typeArguments?.params ?? []
    const members = first && /^(Partial|Pick|Omit)$/.test(name) && membersOf({ ...place, type: first })
    if (members) {
      const names = new Set(second && literalsOf(second))
      return new Map(
        [...members]
          .filter(([field]) => (name === 'Pick' ? names.has(field) : !names.has(field)))
          .map(([field, member]) => [field, name === 'Partial' ? { ...member, isText: false } : member]),
      )
    }
    const found = declared(name, place.file)
    if (found?.node.type !== 'TSInterfaceDeclaration') return new Map()
    const own = { ...place, file: found.file, passed: parametersOf(found.node, reference, place) }
    const bases = found.node.extends.map((base) =>
      base.expression.type === 'Identifier' ? ofReference(base.expression.name, base, own) : new Map(),
    )
    return join([...bases, read(found.node.body.body, own)], 'some')
  }

  const literalsOf = (type: ESTree.TSType): string[] =>
    type.type === 'TSUnionType'
      ? type.types.flatMap(literalsOf)
      : type.type === 'TSLiteralType' && 'value' in type.literal
        ? [String(type.literal.value)]
        : []

  function read(signatures: ESTree.TSSignature[], place: Located): Members {
    const members: Members = new Map()
    for (const signature of signatures) {
      if (signature.type !== 'TSPropertySignature' || signature.key.type !== 'Identifier') continue
      const type = signature.typeAnnotation?.typeAnnotation
      if (!type) continue
      const located = { ...place, type }
      const isText = !signature.optional && resolve(located).type.type === 'TSStringKeyword'
      members.set(signature.key.name, {
        isText: isText && !isIdentifier(signature.key.name),
        types: [located],
      })
    }
    return members
  }

  /** A field of a union type is always a text if `every` type says so. */
  function join(all: Members[], of: 'some' | 'every'): Members {
    const names = new Set(all.flatMap((members) => [...members.keys()]))
    return new Map(
      [...names].map((name) => [
        name,
        {
          isText: all[of]((members) => members.get(name)?.isText),
          types: all.flatMap((members) => members.get(name)?.types ?? []),
        },
      ]),
    )
  }

  /** Returns nothing for records without texts. Records inside a record of their own kind, `around`, are left out. */
  function shapeOf(types: Located[], around: string[] = []): Shape | undefined {
    const key = types.map(keyOf).join()
    if (around.includes(key)) return undefined
    const members = join(types.map(membersOf), types.length > 1 ? 'every' : 'some')
    const fields = [...members].flatMap(([name, member]) => {
      const shape = member.isText ? '' : shapeOf(member.types, [...around, key])
      return shape === undefined ? [] : [[name, shape] as const]
    })
    return fields.length ? Object.fromEntries(fields) : undefined
  }
  const keyOf = ({ type, file, passed }: Located): string =>
    `${file}:${type.start}(${Object.values(passed ?? {}).map((each) => each && keyOf(each))})`

  return (type: ESTree.TSType, file: string) => shapeOf([{ type, file }])
}
