/**
 * The CSS properties that any rule of the page sets, or any element in the container. The rasteriser spends most of its
 * time copying styles, and all the others have their defaults. Null when a sheet of another origin can't be read.
 */
export function stylePropertiesInUse(container: Element): string[] | null {
  const names = new Set<string>()
  const addAll = (style: CSSStyleDeclaration) => {
    for (const name of style) if (!name.startsWith('--')) names.add(name)
  }
  const addRules = (rules: CSSRuleList) => {
    for (const rule of rules) {
      if (rule instanceof CSSStyleRule) addAll(rule.style)
      if (rule instanceof CSSImportRule && rule.styleSheet) addRules(rule.styleSheet.cssRules)
      if ('cssRules' in rule && rule.cssRules instanceof CSSRuleList) addRules(rule.cssRules)
    }
  }
  try {
    for (const sheet of [...document.styleSheets, ...(document.adoptedStyleSheets ?? [])]) addRules(sheet.cssRules)
  } catch {
    return null
  }
  for (const element of container.querySelectorAll<HTMLElement>('[style]')) addAll(element.style)
  return [...names]
}
