import { findCaption } from './captions'

/** A name of the pages as people read it: "org.korva.topicShape.roundedRect" is a "Rounded rectangle". */
export function wordsOf(name: string): string {
  const caption = findCaption(name)
  if (caption && name.startsWith('org.korva.ui.')) return `${caption.family}: ${caption.name}`
  const words =
    caption?.name ??
    name
      .replace(/^\$|\$$|Enabled$|Class$|Id$/g, '')
      .replace(/([a-z])([A-Z])/g, '$1 $2')
      .replace(/[-.]/g, ' ')
      .replace('handdrawn', 'hand drawn')
      .toLowerCase()
  return words.charAt(0).toUpperCase() + words.slice(1)
}
