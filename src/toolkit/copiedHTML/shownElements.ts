// Browsers write the display of what they copy where the page has changed it. These are selectors of such elements.

const shown = (...displays: string[]) => displays.map(display => `[style*="display: ${display}"]`).join()

/** Begins and ends a line, whatever its tag. */
export const ShownAsBlock = shown('block', 'flex', 'grid', '-webkit-box')
/** Tags that begin and end a line, but open no topic of their own. */
export const OtherBlocks = 'caption, center, details, legend, summary'
/** What stands side by side in these needs no blank between to be apart. */
export const SideBySide = shown('flex', 'inline-flex', 'grid')
/** Word's tables of contents, KaTeX's formulas and Calc's cells with remarks have more in them than they show. */
export const Hidden = '[style*="display:none"], [style*="display: none"], .katex-mathml, .comment-indicator + comment'
