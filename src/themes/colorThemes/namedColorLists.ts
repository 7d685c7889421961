// Twelve hues from red to magenta in one tone each, as far as a list isn't gray. Lists of one length belong together:
// equal places hold equal hues, and opposite hues are half a list apart. Only MaterialBright begins elsewhere, with blue.

const LISTS = {
  Happiness:
    '#ff999a #fea38c #feab7c #ffb262 #f9ba40 #e6c540 #cdcf4d #b0d663 #8ddb7c #64dd95 #2bdbae #02d5c4 #0ccdd5 #01c5e5 #08bdf8 #50b2ff #74a8ff #8f9fff #a896ff #bf8ff4 #d58ae6 #e887d4 #f887bf #ff8eaa',
  Bright: '#ff6170 #fd6e39 #feae41 #fbd528 #b7ca29 #2db46c #3ba69f #47a0cd #2472be #6760b9 #984da1 #ed6aa3',
  Soft: '#dc7a7e #ed9476 #f5bf7e #f3dd88 #c2d07e #76ba8d #6da5a0 #6c9db8 #6e9aca #9291ca #b687bb #cf7f9e',
  Deep: '#982b3c #b24f2b #c88a37 #af9530 #909f37 #307047 #17645f #225373 #19417c #3a3470 #5a2866 #7d264f',
  LightPlus: '#f38f93 #faa081 #f4be7e #e9d37f #c3d17f #84ca9b #82bbb6 #7fb1cd #7ca8d9 #9d9cd6 #c091c6 #df8dad',
  Light: '#e27777 #f78b66 #ffc176 #f4d956 #bac74c #64bb84 #5ca39d #4ea1c0 #659ad5 #9090d5 #bd83c3 #d47c9c',
  Dull: '#9b5658 #a4654f #bf9769 #a89653 #98a368 #557e61 #4b7370 #38697b #3a5879 #545279 #674b6f #835264',
  Dark: '#88172a #912f01 #895600 #816c00 #5e6900 #006234 #005551 #005476 #053f73 #3a3470 #5a2660 #751c47',
  PalePlus: '#f7d1d1 #f8d6cb #f3dfc9 #ece5c9 #e0e6ca #cde5d4 #cde0de #ccdde8 #cbdbed #d6d6ec #e4d2e6 #f0d0db',
  Pale: '#edb1b2 #eeb9a6 #e6c6a3 #dcd1a2 #c8d2a4 #aad1b6 #aacac7 #a9c5d6 #a7c1de #babadd #d0b3d3 #e2b0c2',
  LightGrayish: '#c0abaa #c1aba5 #cebba8 #c6bea1 #bdc1a2 #9db6a5 #98b6b1 #9eb4b9 #9ba5af #a2a2af #aba0ab #bdacb0',
  Grayish: '#876d6d #877068 #807364 #7a7562 #737764 #69796d #6a7876 #68747c #67727e #6e6f7e #786c79 #816c73',
  DarkGrayish: '#4c3838 #4d3b35 #4c4135 #494535 #414535 #36433a #35403f #343e44 #333c46 #3a3a46 #413842 #48373d',
  Gray: '#f2f2f2 #d9d9d9 #bfbfbf #a6a6a6 #737373 #595959 #404040 #262626 #0d0d0d',
  GyLight: '#d6d6d6 #bbbbbb #a1a1a1',
  GyDark: '#6d6d6d #545454 #3c3c3c',
  S: '#bf3e4c #ef7246 #eb9f36 #e8ca43 #acba3a #3daa6b #24827c #1e6e93 #255aa0 #514a9b #783b86 #a4386a',
  V: '#d02f48 #e95b23 #f49d00 #eec900 #a8bb00 #00a15a #00857f #00709b #005ba5 #534aa0 #81378a #ad2e6c',
  MaterialPale: '#FFCDD2 #FFE0B2 #F0F4C3 #C8E6C9 #B2DFDB #B2EBF2 #BBDEFB #C5CAE9 #E1BEE7 #F8BBD0',
  MaterialBright: '#2196F3 #3F51B5 #9C27B0 #E91E63 #F44336 #FF9800 #CDDC39 #4CAF50 #009688 #00BCD4',
  MaterialBrightPlus: '#E15241 #F19D38 #D0DB59 #67AD5B #419488 #53B9D1 #4994EC #4350AF #8E38AA #D63864',
  MaterialVivid: '#E53935 #FB8C00 #C0CA33 #43A047 #00897B #00ACC1 #1E88E5 #3949AB #8E24AA #D81B60',
  MaterialVividPlus: '#D32F2F #F57C00 #AFB42B #388E3C #00796B #0097A7 #1976D2 #303F9F #7B1FA2 #C2185B',
  MaterialDeep: '#C62828 #EF6C00 #9E9D24 #2E7D32 #00695C #00838F #1565C0 #283593 #6A1B9A #AD1457',
  MaterialDeepPlus: '#B71C1C #E65100 #827717 #1B5E20 #004D40 #006064 #0D47A1 #1A237E #4A148C #880E4F',
  MaterialGray: '#FAFAFA #F5F5F5 #EEEEEE #E0E0E0 #BDBDBD #9E9E9E #757575 #616161 #424242 #212121',
} as const

/**
 * Taken from the keys, so a new list extends the type by itself and a misspelt name doesn't
 * compile.
 */
export type ColorListName = keyof typeof LISTS

/**
 * Callers find colors by place, so inserting or moving one changes the themes built on the list.
 * Place 1 of LightGrayish is #c1aba5; its opposite is six places on, #9eb4b9 at place 7. In a list
 * of ten the distance is five. Classic themes pass this function straight to flatMap, which also
 * hands over an index and the array: a second parameter added here would receive that index.
 */
export function namedColorList(name: ColorListName): readonly string[] {
  // Exactly one space must stand between colors, since a doubled or trailing one would give an
  // empty entry and shift the places after it. The letter case stays as written, upper case in the
  // Material lists. The array is new on each call, and a place past its end is undefined, such as
  // place 3 of GyLight.
  return LISTS[name].split(' ')
}
