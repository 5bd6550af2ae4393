/** A search form as it is sent: without the fields that nobody filled in, and without lists. */
export const compactParams = <Fields extends object>(fields: Fields) =>
  Object.fromEntries(
    Object.entries(fields).filter(
      ([, value]) => value !== null && value !== undefined && value !== '' && !Array.isArray(value),
    ),
  ) as Partial<Fields>
