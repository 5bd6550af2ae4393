/** A search form's parameters, without empty fields and lists. */
export const compactParams = <Fields extends object>(fields: Fields) =>
  Object.fromEntries(
    Object.entries(fields).filter(
      ([, value]) => value !== null && value !== undefined && value !== '' && !Array.isArray(value),
    ),
  ) as Partial<Fields>
