let loading: Promise<void> | null = null

/** Loads and sets up the typesetter with its fonts. Whoever needs markup at once waits for this first. */
export function loadTypesetter(): Promise<void> {
  loading ??= loadWithFonts().catch(error => {
    loading = null
    throw error
  })
  return loading
}

async function loadWithFonts(): Promise<void> {
  const [{ initEquationTypesetter }, { MathJaxTexFont }, { MathJaxMhchemFontExtension }] = await Promise.all([
    import('./mathjaxTypesetter'),
    import('@mathjax/mathjax-tex-font/js/svg.js'),
    import('@mathjax/mathjax-mhchem-font-extension/js/svg.js'),
  ])
  initEquationTypesetter(MathJaxTexFont, MathJaxMhchemFontExtension)
}
