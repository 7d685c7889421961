/*
 * Holds the two hint texts of the equation page in each supported language and picks the pair for
 * a given one. English is kept outside the table, as the fallback.
 */
import type { Language } from '../../themes/texts/languages'

export interface EquationTexts {
  /** In the empty text area. */
  readonly placeholder: string
  /** In the empty preview. */
  readonly preview: string
}

/** The English ones for a language that has none. */
export function equationTextsIn(language: Language): EquationTexts {
  // The key has to match exactly: there is no step from a regional code to its base language.
  return translations[language] ?? english
}

const english: EquationTexts = { placeholder: 'Type or paste LaTex', preview: 'Equation Preview' }

/**
 * `Partial` makes the lookup possibly undefined, which the fallback above relies on. A language
 * may be left out here, but an entry needs both texts.
 */
const translations: Partial<Readonly<Record<Language, EquationTexts>>> = {
  'zh-CN': { placeholder: '输入或粘贴 LaTeX', preview: '方程预览' },
  'zh-TW': { placeholder: '鍵入或粘貼 LaTeX', preview: '方程式預覽' },
  'de-DE': { placeholder: 'LaTeX eingeben oder einfügen', preview: 'Gleichungsvorschau' },
  'fr-FR': { placeholder: 'Saisissez ou collez LaTeX', preview: "Aperçu de l'équation" },
  'ja-JP': { placeholder: 'LaTeX を入力または貼り付け', preview: '方程式プレビュー' },
  es: { placeholder: 'Escriba o pegue LaTeX', preview: 'Vista previa de ecuación' },
  id: { placeholder: 'Ketik atau tempel LaTeX', preview: 'Pratinjau Persamaan' },
  'it-IT': { placeholder: 'Digita o incolla LaTeX', preview: "Anteprima dell'equazione" },
  ko: { placeholder: 'LaTeX 입력 또는 붙여넣기', preview: '수식 미리보기' },
  'pt-PT': { placeholder: 'Digite ou cole LaTeX', preview: 'Pré-visualização da equação' },
  'ru-RU': { placeholder: 'Введите или вставьте LaTeX', preview: 'Предпросмотр уравнения' },
  th: { placeholder: 'พิมพ์หรือวาง LaTeX', preview: 'ตัวอย่างสมการ' },
  kk: { placeholder: 'LaTeX теріңіз немесе қойыңыз', preview: 'Теңдеу алдын ала қарау' },
}
