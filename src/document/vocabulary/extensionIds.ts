/** Provider ids under which topics and sheets keep their extensions. */
export const ExtensionProviders = {
  AudioNotes: 'org.korva.ui.audionotes',
  Equation: 'org.korva.ui.mathJax',
  WebVideo: 'org.korva.ui.webVideo',
  Matrix: 'org.korva.ui.spreadsheet',
  Grid: 'org.korva.ui.grid',
  SkeletonStructures: 'org.korva.ui.skeleton.structure.style',
  Numbering: 'org.korva.ui.numbering',
  Task: 'org.korva.ui.task',
  LinkPreview: 'org.korva.ui.linkPreview',
  ExtendedStyle: 'org.korva.ui.extended-style',
  WorkingDaySettings: 'org.korva.ui.working-day-settings',
  Watermark: 'org.korva.ui.watermark',
  BackgroundTexture: 'org.korva.ui.background-texture',
} as const

export type ExtensionProviders = (typeof ExtensionProviders)[keyof typeof ExtensionProviders]

/** Its content maps extended style keys to values. */
export const EXTENDED_STYLE_PROVIDER = ExtensionProviders.ExtendedStyle
