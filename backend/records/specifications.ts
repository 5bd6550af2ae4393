export interface StoredSpecification {
  id: string
  shopId: string
  name: string
  values: { id: string; name: string }[]
}

/** Specifications that shops save for new goods. */
export function createSpecifications() {
  let lastId = 700
  const values = (names: string[]) => names.map((name) => ({ id: String(++lastId), name }))
  const all: StoredSpecification[] = []
  const add = (shopId: string, name: string, names: string[]) =>
    void all.unshift({ id: String(++lastId), shopId, name, values: values(names) })
  add('501', '包装', ['简装', '礼盒装'])
  add('501', '净重', ['3斤', '5斤', '9斤'])
  add('501', '果径', ['中果', '大果', '特大果'])
  return {
    all,
    add,
    /** Unchanged values keep their id. */
    change(specification: StoredSpecification, name: string, names: string[]) {
      const previousValues = specification.values
      specification.name = name
      specification.values = names.map(
        (each) => previousValues.find((value) => value.name === each) ?? values([each])[0]!,
      )
    },
    remove: (specification: StoredSpecification) => void all.splice(all.indexOf(specification), 1),
  }
}
