import rules from './overrideStyles.css?inline'

const id = 'notes-override-styles'

/** Gives the page the rules that every note editor needs, once. */
export function appendOverrideStyles(): void {
  if (document.getElementById(id)) return
  document.body.append(Object.assign(document.createElement('style'), { id, textContent: rules }))
}
