/*
 * Builds the Gantt chart as a module with one stylesheet and measures the result. Vite writes the
 * files, a PostCSS step confines the styles of libraries on the way, and the written folder is
 * then read back to add up gzipped sizes.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { gzipSync } from 'node:zlib'
import { build, type Plugin } from 'vite'
import { oldestBrowsers, type PageSizes } from './pageBundle'

const root = fileURLToPath(new URL('..', import.meta.url))

/** Makes `gantt/gantt.js` and `gantt/gantt.css`, for pages that embed the chart, and what the module loads on first use. */
export async function buildGantt(folder: string): Promise<PageSizes> {
  // The folder is emptied by the build. This matters for the sizes too: the loop below counts
  // every file in it, and old chunks with other hashes would be added.
  const outDir = join(folder, 'gantt')
  await build({
    root,
    base: './',
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    plugins: [confineLibraryStyles],
    build: {
      target: oldestBrowsers,
      outDir,
      emptyOutDir: true,
      cssCodeSplit: false,
      modulePreload: false,
      rolldownOptions: {
        input: join(root, 'src/tasks/gantt/gantt.ts'),
        preserveEntrySignatures: 'allow-extension',
        output: { entryFileNames: 'gantt.js', chunkFileNames: '[name]-[hash].js', assetFileNames: 'gantt[extname]' },
      },
    },
  })
  const module = readFileSync(join(outDir, 'gantt.js'), 'utf8')
  const sizes = { atStart: 0, later: 0 }
  for (const file of readdirSync(outDir)) {
    // In the minified module a static import reads from"./name.js", and such a file loads together
    // with it. A dynamic import reads import("./name.js"), doesn't match, and counts as later.
    const isLoadedAtStart = file.startsWith('gantt.') || module.includes(`from"./${file}"`)
    sizes[isLoadedAtStart ? 'atStart' : 'later'] += gzipSync(readFileSync(join(outDir, file))).length
  }
  return sizes
}

/** A library's rules reach only into the chart: the page around it may use the same library in another version. */
const confineLibraryStyles: Plugin = {
  name: 'confine-library-styles',
  config: () => ({
    css: {
      postcss: {
        plugins: [
          {
            postcssPlugin: 'confine-library-styles',
            Once(sheet) {
              // The chart's own styles stay as written.
              if (!sheet.source?.input.file?.includes('node_modules')) return
              sheet.walkRules(rule => {
                const isKeyFrame = rule.parent && 'name' in rule.parent && rule.parent.name === 'keyframes'
                // :where() adds no specificity, so the library's rules keep their weight against
                // the chart's own. The list ".a, .b" becomes ":where(.gantt-root) .a,
                // :where(.gantt-root) .b".
                if (!isKeyFrame) rule.selectors = rule.selectors.map(selector => `:where(.gantt-root) ${selector}`)
              })
            },
          },
        ],
      },
    },
  }),
}
