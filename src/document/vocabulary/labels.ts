/** How a sheet orders the labels of its topics. */
export const LabelSortOrder = { Auto: 'auto', Manual: 'manual' } as const
export type LabelSortOrder = (typeof LabelSortOrder)[keyof typeof LabelSortOrder]

/** The labels trimmed, without empty ones and with the first of equal ones. */
export function normalizeTopicLabels(labels: readonly string[]): string[] {
  return [...new Set(labels.map(label => label.trim()).filter(label => label !== ''))]
}

/** One line for display and editing; `splitTopicLabels` reads it back. */
export function joinTopicLabels(labels: readonly string[] | null | undefined): string {
  return normalizeTopicLabels(labels ?? []).join(', ')
}

/** Splits at ASCII and full-width commas. */
export function splitTopicLabels(text: string | null | undefined): string[] {
  return text ? normalizeTopicLabels(text.split(/[,，]+/)) : []
}

export interface LabelSorting {
  readonly sortOrder?: string | null
  /** The language whose alphabet counts; absent for the platform's own. */
  readonly locales?: string | null
}

/** The labels normalised and, with the order "auto", sorted: numbers by size, others by the alphabet. */
export function sortTopicLabels(labels: readonly string[], { sortOrder, locales }: LabelSorting = {}): string[] {
  const normalized = normalizeTopicLabels(labels)
  if (sortOrder !== LabelSortOrder.Auto || normalized.length < 2) return normalized
  const collator = collatorFor(locales)
  return normalized
    .map(label => ({ label, number: leadingNumberOf(label), lowercase: label.toLowerCase() }))
    .sort((a, b) =>
      a.number === null || b.number === null ? collator.compare(a.lowercase, b.lowercase) : a.number - b.number,
    )
    .map(({ label }) => label)
}

function leadingNumberOf(label: string): number | null {
  const number = Number.parseFloat(label)
  return Number.isFinite(number) ? number : null
}

// Making a collator takes longer than sorting with it.
const collators = new Map<string, Intl.Collator>()

function collatorFor(locales: string | null | undefined): Intl.Collator {
  // The Chinese collation orders Latin letters as English does, and Chinese labels by their sound.
  const locale = locales?.startsWith('en-') ? 'zh' : (locales ?? '')
  let collator = collators.get(locale)
  if (!collator) {
    collator = newCollator(locale)
    collators.set(locale, collator)
  }
  return collator
}

function newCollator(locale: string): Intl.Collator {
  try {
    return new Intl.Collator(locale || undefined)
  } catch {
    // Not a language tag, as in "en_US": sort by the platform's own language.
    return new Intl.Collator()
  }
}
