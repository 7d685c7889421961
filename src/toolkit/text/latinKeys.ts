/** The key of a shortcut. One that writes another script, as on a Hebrew or Greek keyboard, is known by its place. */
export function latinKeyOf({ key, code }: KeyboardEvent): string {
  const isOfOtherScript = /[^\p{ASCII}\p{Script=Latin}]/u.test(key)
  return (isOfOtherScript && /^Key(.)$/.exec(code)?.[1]) || key
}
