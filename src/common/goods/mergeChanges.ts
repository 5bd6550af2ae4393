const isEqual = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)

/**
 * Applies to a form what has changed in its record since the user started editing. Fields that the user has edited keep
 * their value. Returns the changed fields.
 */
export function mergeChanges<Fields extends object>(form: Fields, before: Fields, now: Fields) {
  return (Object.keys(now) as (keyof Fields)[])
    .filter((field) => !isEqual(now[field], before[field]) && !isEqual(now[field], form[field]))
    .map((field) => {
      const isEdited = !isEqual(form[field], before[field])
      if (!isEdited) form[field] = now[field]
      return { field, isEdited }
    })
}
