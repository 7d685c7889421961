/*
 * Passes the host's replies, upload reports and task members on to the parts of the page that use
 * them, and draws task pictures for the host.
 */
import { resolveNativeCallback } from '../../toolkit/bridge/hostBridge'
import { encodeBase64 } from '../../toolkit/bridge/resources'
import type { SendEvent } from '../hostEvents'
import { taskPictureOf } from '../providers/taskImageLoader'
import { taskModule } from '../providers/taskModule'
import { setZuqUploadStatus } from '../providers/uploadStatus'
import type { CommandHandlers } from './commandTable'

/** What the page asks the host for, and what it draws for the host. */
export const makeResourceCommands = (
  send: SendEvent,
): Pick<CommandHandlers, 'OnNativeCallback' | 'UpdateZuqUploadStatus' | 'AppendTaskMembers' | 'LoadTaskImage'> => ({
  OnNativeCallback: ({ requestId, success, result }) => resolveNativeCallback(requestId, success, result),
  UpdateZuqUploadStatus: ({ key, status }) => setZuqUploadStatus(key, status),
  // The message holds a plain object, whose keys become the string keys of the map.
  AppendTaskMembers: members => taskModule.appendTaskMembers(new Map(Object.entries(members))),
  LoadTaskImage({ taskImageAppearance, options }) {
    const svg = taskPictureOf(taskImageAppearance, options)
    // A picture that can't be made is answered too, with an empty text encoded, and the request is
    // sent back so that the host can match the answer to it.
    send('OnTaskImageLoaded', { request: { taskImageAppearance, options }, result: encodeBase64(svg ?? '') })
  },
})
