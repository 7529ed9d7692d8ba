import { loadable } from '@/lib/api/loadable';
import { extensionOf, fileNameOf } from '@/lib/file-names';
import { addressOfOwnFile, deleteOwnFile, keepOwnFile } from '@/lib/platform/own-files';
import { storage } from '@/lib/platform/storage';

/** By what an assistant is known on this device. */
export type AssistantRef = {
  joinId?: number | string | null;
  /** The one that tells things by itself. */
  isCompanion?: boolean;
  sessionId?: string;
  title?: string;
};

const FOLDER = 'assistant-avatars';
/** The keys name files, too. */
const sanitised = (text: string) => text.replace(/[^\w-]/g, '_');

function keyFor(kind: string, { joinId, isCompanion, sessionId, title }: AssistantRef) {
  if (isCompanion) return `${kind}_companion`;
  if (String(joinId ?? '')) return `${kind}_join_${sanitised(String(joinId))}`;
  if (sessionId) return `${kind}_session_${sanitised(sessionId)}`;
  return title ? `${kind}_title_${sanitised(title)}` : `${kind}_default`;
}
export const getAssistantRemarkStorageKey = (ref: AssistantRef) => keyFor('assistant_remark', ref);
export const getAssistantAvatarStorageKey = (ref: AssistantRef) =>
  keyFor('assistant_avatar', { ...ref, sessionId: undefined });

const read = (key: string) => storage.getItem(key).catch(() => null);

/** The nickname that the learner has given an assistant. */
export const getAssistantRemark = (ref: AssistantRef) => read(getAssistantRemarkStorageKey(ref));
export const clearAssistantRemark = (ref: AssistantRef) =>
  storage.removeItem(getAssistantRemarkStorageKey(ref));
export const saveAssistantRemark = (ref: AssistantRef, text: string) =>
  text.trim() ? storage.setItem(getAssistantRemarkStorageKey(ref), text.trim()) : clearAssistantRemark(ref);

/** The name of the picture's file, and after a "?" when it came: pictures are remembered by their address. */
const readPicture = async (ref: AssistantRef) =>
  // Earlier versions kept the whole address.
  (await read(getAssistantAvatarStorageKey(ref)))?.replace(/^.*\//, '').split('?');

/** The picture that the learner has given an assistant. */
export async function getAssistantAvatar(ref: AssistantRef) {
  const [name, came = ''] = (await readPicture(ref)) ?? [];
  return name ? `${addressOfOwnFile(FOLDER, name)}?${came}` : null;
}

type Details = { filename?: string; mimeType?: string };

export async function saveAssistantAvatar(
  ref: AssistantRef,
  source: string,
  { filename, mimeType }: Details,
) {
  const key = getAssistantAvatarStorageKey(ref);
  const ending = extensionOf(filename) || mimeType?.split('/')[1] || extensionOf(fileNameOf(source)) || 'jpg';
  const name = `${key}.${ending.trim().toLowerCase()}`;
  const [before] = (await readPicture(ref)) ?? [];
  await keepOwnFile(FOLDER, name, source);
  if (before && before !== name) deleteOwnFile(FOLDER, before);
  await storage.setItem(key, `${name}?${Date.now()}`);
  return getAssistantAvatar(ref);
}

export async function clearAssistantAvatar(ref: AssistantRef) {
  const [name] = (await readPicture(ref)) ?? [];
  if (name) deleteOwnFile(FOLDER, name);
  await storage.removeItem(getAssistantAvatarStorageKey(ref));
}

/** How assistants look to this learner: nickname and picture, where they have given any. */
export const ownLooks = loadable('assistant looks', (refs: AssistantRef[]) =>
  Promise.all(
    refs.map(async (ref) => ({
      remark: (await getAssistantRemark(ref))?.trim() || null,
      avatar: await getAssistantAvatar(ref),
    })),
  ),
);
