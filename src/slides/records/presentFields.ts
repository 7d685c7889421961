/** The fields that have a value, over the defaults: JSON would drop the others on the way to a guest. */
export function presentFields<Fields extends object>(fields: Fields, defaults: object = {}): Fields {
  const present = { ...defaults } as Fields
  for (const key in fields) if (fields[key] !== undefined) present[key] = fields[key]
  return present
}
