/** The sets of branch colors that every map can choose from; six colors each, as sheets store them. */
export const defaultMultiLineColorSets: readonly string[] = [
  '#F9423A #F6A04D #F3D321 #00BC7B #486AFF #4D49BE',
  '#FA8155 #FFAD36 #B7C82B #0098B9 #7574BC #A165A8',
  '#F2D96E #FFBE71 #FA8155 #A61D39 #C53F4D #FFA787',
  '#2196F3 #1E88E5 #1976D2 #1565C0 #0D47A1 #283593',
  '#E7C2C0 #F3D4B2 #D8DCAF #A8D4CC #B0C0D0 #C8BAC9',
  '#745C5C #CEBBA8 #9DB6A5 #4C5765 #76B18A #DA927A',
  '#0B5D99 #534E96 #7B4083 #A23E6A #C34150 #CA5835',
  '#FFA787 #F19896 #DEC4CA #5BAFC4 #FFBE71 #D98EA5',
  '#D3BD6C #ADB66B #76B18A #54A39B #5192A4 #7878A0',
]

/** Exactly six colors, separated by blanks: a longer list is cut, a shorter one begins anew. */
export function repeatColorListToSix(colors: string): string {
  const list = colors.split(' ')
  return Array.from({ length: 6 }, (_, index) => list[index % list.length]).join(' ')
}
