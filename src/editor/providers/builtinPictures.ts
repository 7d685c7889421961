/*
 * Names pictures that the host has as files, and supplies a loading image made in code. The
 * getters return paths under addons/, without the prefix that a caller such as makeAddonProvider
 * puts before them. The loading placeholder needs no file: its SVG text is encoded into a data URI
 * once, when the module loads, so it can be drawn without a request.
 */
import { encodeBase64 } from '../../toolkit/bridge/resources'
import { uriForData } from '../../toolkit/svg/dataUri'

/** Pictures among the host's resources. */
export const resourceMap = {
  WEB_VIDEO_PLAY_START_BUTTON: 'web_video_play_start_button.svg',
  LEGEND_EMPTY_STATE: 'legend_empty_state.svg',
  IMAGE_ERROR_PLACEHOLDER: 'image_error_placeholder.svg',
  IMAGE_UNTRUSTED_PLACEHOLDER: 'image_untrusted_placeholder.svg',
  ADD_ACTION_BUTTON: 'add_action_button.svg',
  ZONE_FOLDED_BUTTON: 'zone_folded_button.svg',
  ZONE_UNFOLDED_BUTTON: 'zone_unfolded_button.svg',
} as const

/**
 * Returns a function bound to its key, not the path itself: LEGEND_EMPTY_STATE gives
 * addons/legend_empty_state.svg. A key that isn't in the map fails to compile.
 */
const getterOf = (key: keyof typeof resourceMap) => () => `addons/${resourceMap[key]}`

export const getWebVideoPlayStartButtonResource = getterOf('WEB_VIDEO_PLAY_START_BUTTON')
export const getLegendEmptyStateResource = getterOf('LEGEND_EMPTY_STATE')
export const getImageErrorPlaceholderResource = getterOf('IMAGE_ERROR_PLACEHOLDER')
export const getImageUntrustedPlaceholderResource = getterOf('IMAGE_UNTRUSTED_PLACEHOLDER')
/**
 * The name differs from the key and the file: this is addons/add_action_button.svg.
 */
export const getMatrixPlusButtonResource = getterOf('ADD_ACTION_BUTTON')
export const getZoneFoldedButtonResource = getterOf('ZONE_FOLDED_BUTTON')
export const getZoneUnfoldedButtonResource = getterOf('ZONE_UNFOLDED_BUTTON')

/** A spinner on a pale square. */
export const SVG =
  '<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100" viewBox="0 0 100 100">' +
  '<rect width="100" height="100" rx="8" fill="rgba(245,245,245,0.4)"/>' +
  '<path d="M50 35A15 15 0 1 1 35 50" fill="none" stroke="#000000" stroke-opacity="0.3" stroke-width="3">' +
  '<animateTransform attributeName="transform" type="rotate" from="0 50 50" to="360 50 50" dur="1s" ' +
  'repeatCount="indefinite"/></path></svg>'

/** What an image shows while it loads. */
export const LOADING_PLACEHOLDER_DATA_URI = uriForData(encodeBase64(SVG), 'image/svg+xml')
