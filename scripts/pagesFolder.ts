import { resolve } from 'node:path'
import { fileURLToPath } from 'node:url'

/** Where the pages are built to and served from: `dist/`, or the folder that the setting `PAGES` names. */
export const pagesFolder = resolve(process.env.PAGES ?? fileURLToPath(new URL('../dist', import.meta.url)))

/** The folder in it with what a page loads. "/templates/" is where hosts serve the templates themselves. */
export const partsFolderOf = (page: string): string => (page === 'templates' ? 'templates-page' : page)
