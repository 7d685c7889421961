/*
 * Resolves one cascade with theme classes, user values and extensions together, and checks which
 * level wins for three keys.
 */
import { expect, it } from 'vitest'
import { resolveStyleCascade } from './styleCascade'

it('takes each level from its source and the first one that is set as the value', () => {
  const cascade = resolveStyleCascade(
    {
      themeStyles: new Map([
        ['global', { lineWidth: '3' }],
        ['plain', { fontSize: '9' }],
        ['loud', { fillColor: '#ff0000', fontSize: '20' }],
        ['mainTopic', { fillColor: '#00ff00' }],
      ]),
      userAttributes: { fontSize: '' },
      userClasses: ['unknown', 'plain', 'loud'],
      defaultClasses: ['level2', 'mainTopic'],
      defaults: { fillColor: '#ffffff', fontSize: '12', lineWidth: '1' },
    },
    { suffix: '!' },
    {
      fillColor: { preDefaultClassValue: () => 'branch color' },
      lineWidth: { globalValue: (context, next) => next() + context.suffix, value: (_context, next) => `${next()}?` },
    },
  )
  // 'unknown' is not in the theme and 'plain' has no fill, so 'loud' gives the user class value,
  // which beats 'branch color' on the level below.
  expect(cascade.fillColor).toEqual({
    preUserValue: null,
    userValue: null,
    globalValue: null,
    userClassValue: '#ff0000',
    preDefaultClassValue: 'branch color',
    defaultClassValue: '#00ff00',
    preDefaultValue: null,
    defaultValue: '#ffffff',
    value: '#ff0000',
  })
  // An empty text is a value like any other.
  expect(cascade.fontSize).toMatchObject({ userValue: '', userClassValue: '9', value: '' })
  // The theme's '3' becomes '3!' on its level, and the `value` wrapper then adds '?' to the
  // winner.
  expect(cascade.lineWidth).toMatchObject({ globalValue: '3!', value: '3!?' })
})
