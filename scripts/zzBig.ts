/*
 * Writes theme maps, chosen by the name pattern and range in `BIG`, to /tmp/maps.json with the
 * given width.
 */
import { writeFileSync } from 'node:fs'
import { mapsInAllThemes } from './gallery/themeSamples'
const [group, width, from='0', to='999'] = (process.env.BIG ?? '').split(',')
const maps = mapsInAllThemes().filter(m => new RegExp(group!).test(m.name)).slice(+from,+to).map(m => ({ ...m, width: width==='0'?undefined:Number(width) }))
writeFileSync('/tmp/maps.json', JSON.stringify(maps))
