/** Themes of new files. */
export const NEW_FILE_DEFAULT_COLOR_THEME_ID = 'Dawn-#ffffff-MULTI_LINE_COLORS'
export const NEW_FILE_DEFAULT_SKELETON_THEME_ID = '8f137afe-a0f3-4f25-b56a-cfd05993ef4b'

/** The first of the classic themes. Sheets without a theme have its colors. */
export const CLASSIC_DEFAULT_COLOR_THEME_ID = 'f079c1b6-809d-4e96-a846-bac157e0b71f'
