/** The first halves of the names that are written as one word, such as "roundedhexagon". */
const firstHalves = /(rounded|elliptic|ellipse|single|break|double|cut|hand|tree|top)(?=[a-z]{4})/g

/** A name of the pages as people read it: "org.korva.topicShape.roundedRect" is a "Rounded rect". */
export function wordsOf(name: string): string {
  const words = name
    .replace(/^org\.korva\.\w+\./, '')
    .replace(/^\$|\$$|Enabled$|Class$|Id$/g, '')
    .replace(/([a-z])([A-Z])/g, '$1 $2')
    .replace(/[-.]/g, ' ')
    .toLowerCase()
    .replace(firstHalves, '$1 ')
  return words.charAt(0).toUpperCase() + words.slice(1)
}
