import type { ElementNode, NodeTransform, TemplateChildNode } from '@vue/compiler-core'

const element = 1
const directive = 7
type Prop = ElementNode['props'][number]

const isOneOf =
  (...names: string[]) =>
  (prop: Prop) =>
    prop.type === directive && names.includes(prop.name)
const isKey = (prop: Prop) =>
  prop.type === directive && prop.name === 'bind' && prop.arg?.type === 4 && prop.arg.content === 'key'

/**
 * Wraps every row of a `v-for` in a `<row-boundary>`. A component that fails to render, because of a missing field in a
 * server's record, leaves its place empty. So one bad row does not hide the whole list.
 */
export const rowBoundaries: NodeTransform = (root) => {
  if (root.type === 0) wrapRows(root.children)
}

/** Replaces the nodes in the given array, because the compiler may hold a reference to it. */
function wrapRows(nodes: TemplateChildNode[]) {
  for (const [index, node] of nodes.entries()) {
    if (node.type !== element) continue
    wrapRows(node.children)
    nodes[index] = withBoundary(node)
  }
}

function withBoundary(node: ElementNode): ElementNode {
  const { props, tag } = node
  if (!props.some(isOneOf('for')) || props.some(isOneOf('slot', 'memo'))) return node
  // For the server, the compiler processes the content of slots twice.
  if (tag === 'slot' || tag === 'row-boundary') return node

  const isOuter = (prop: Prop) => isOneOf('for', 'if', 'else-if', 'else')(prop) || isKey(prop)
  const row = { ...node, props: props.filter((prop) => !isOuter(prop)) }
  const place = {
    tag: 'row-boundary',
    tagType: 1,
    props: props.filter(isOuter),
    children: tag === 'template' ? node.children : [row],
  }
  return { ...node, ...place, codegenNode: undefined } as ElementNode
}
