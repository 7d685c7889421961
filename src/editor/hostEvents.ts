import { toNative } from '../toolkit/bridge/hostBridge'

type Empty = Readonly<Record<string, never>>

/** What the editor page tells the host, by event name. */
export type HostEvents = {
  // Opening documents
  OnUnsupportedDataStructure: { readonly dataStructureVersion: string }
  /** The name of the error. */
  OnUnarchiveKorvaDocumentFailed: { readonly reason: string }
  OnArchivingIncompatibility: { readonly reason: string }
  OnLayoutEngineIncompatibility: { readonly reason: string }
  InitSheets: readonly { readonly id: string; readonly title: string }[]
  OnRecoveryValidated: { readonly id: unknown; readonly result: 'Readable' | 'Compatibility' | 'Invalid' }
  OnContentRepaired: { readonly content: unknown }
  OnContentRepairedFailed: Empty

  // The document as it is to be stored; both texts follow each other
  UpdateContentJson: {
    readonly content: string
    readonly sheets: readonly { readonly title: string; readonly id: string }[]
    readonly rootTitle?: string
    /** Whether the root topic still has the title that it was made with. */
    readonly rootTitleUnedited: boolean
    readonly topicCount: number
  }
  UpdateMetadataJson: { readonly content: string }

  // Sheets
  UpdateSheetId: { readonly id: string }
  /** Where each sheet stood when it was left, the last one left at the end. */
  UpdateSheetStates: readonly SheetPosition[]
  UpdateSearchModel: readonly SheetTexts[]

  // The viewport
  /** Whether the shown sheet still waits for its first picture. */
  SheetFigurePending: { readonly pending: boolean }
  UpdateZoomScale: { readonly isZooming: boolean; readonly scale: number }

  OnTaskImageLoaded: { readonly request: object; readonly result: string }
}

export type SheetPosition = { readonly id: string; readonly scale: number; readonly x: number; readonly y: number }

export type SheetTexts = {
  readonly sheet: { readonly id: string; readonly title: string }
  /** A topic with notes appears twice, the second time with the text of its notes. */
  readonly nodes: readonly { readonly id: string; readonly title: string; readonly isNote: boolean }[]
}

export type SendEvent = <Name extends keyof HostEvents>(name: Name, payload: HostEvents[Name]) => void

export const sendEvent: SendEvent = (name, payload) => toNative(name, payload)
