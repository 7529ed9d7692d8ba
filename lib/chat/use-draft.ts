import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { agentApi, type ChatAttachment } from '@/lib/api/agents';
import { getSessionMessages } from '@/lib/api/chat';
import { getCurrentUserId } from '@/lib/api/session';
import { forgetWithPerson } from '@/lib/person';
import { alertError } from '@/lib/platform/dialog';
import { pickDocumentForAiCreate } from '@/lib/platform/document-picker';
import type { LocalFile } from '@/lib/platform/form-file';
import { pickPicture } from '@/lib/platform/picture-picker';
import { useUnsaved } from '@/lib/use-unsaved';
import type { EventLog } from './event-log';

export type Draft = { text: string; files: ChatAttachment[] };
/** What has been sent is kept until the server surely has it; `sent` names the conversation and the turn. */
type Kept = Draft & { sent?: { session: string; turn: string } };
const BLANK: Draft = { text: '', files: [] };
const isBlank = ({ text, files }: Draft) => !text && !files.length;
export type UploadProgress = { filename: string; loaded: number; total: number };

/** What was typed to each assistant and didn't arrive, for whoever comes back to it. */
const left = new Map<string, Kept>();
forgetWithPerson(() => left.clear());

/**
 * What is about to be said to an assistant. It outlives a reload and a look elsewhere; files are uploaded as they are
 * picked. `brought` comes with the chat as it opens.
 */
export function useDraft(assistant: string, brought: Draft, log: EventLog) {
  const navigation = useNavigation();
  const unsaved = useUnsaved<Kept>('chat');
  const [found] = useState(
    (): Kept => unsaved.changed ?? ((isBlank(brought) && left.get(assistant)) || brought),
  );
  const [draft, setDraft] = useState<Draft>(found.sent ? BLANK : found);
  const latest = useRef(draft);
  const [progress, setProgress] = useState<UploadProgress | null>(null);
  const isShown = useRef(true);
  useEffect(() => {
    isShown.current = true;
    // After a reload nothing is left in memory.
    if (!left.has(assistant)) left.set(assistant, found);
    return () => {
      isShown.current = false;
    };
  }, [assistant, found]);

  function put(changed: Partial<Draft>) {
    latest.current = { ...latest.current, ...changed };
    setDraft(latest.current);
    unsaved.keep(latest.current);
    left.set(assistant, latest.current);
  }
  /** It is on its way: it shows no more, and is kept until it has arrived. */
  function letGo(session: string, turn: string) {
    const onItsWay = { ...latest.current, sent: { session, turn } };
    unsaved.keep(onItsWay);
    left.set(assistant, onItsWay);
    latest.current = BLANK;
    setDraft(BLANK);
  }
  function forgetSent() {
    if (isBlank(latest.current)) put({});
  }
  // Its page was left before anybody knew whether it would arrive.
  const settle = useEffectEvent((hasArrived: boolean) => {
    if (hasArrived) forgetSent();
    else if (isBlank(latest.current)) put({ text: found.text, files: found.files });
  });
  useEffect(() => {
    const { session, turn = '' } = found.sent ?? {};
    if (session)
      getSessionMessages.orThrow({ session }).then(
        (rows) => settle(rows.some((row) => row.turn === turn)),
        () => settle(false),
      );
  }, [found]);
  async function upload(file: LocalFile) {
    const { name: filename, type } = file;
    const tell = (loaded: number, total: number) =>
      isShown.current && setProgress({ filename, loaded, total });
    // It has begun, whenever the first news of it comes.
    tell(0, file.size ?? 0);
    try {
      const user_id = (await getCurrentUserId()) ?? 0;
      const sent = await agentApi.uploadChatFile({ file, user_id }, tell);
      if (!isShown.current) return;
      if (!sent.success || !sent.cos_key) throw new Error(sent.success ? '未知错误' : sent.error);
      const { cos_key, cos_url, content_type = type, size = 0 } = sent;
      log.note('upload', filename);
      put({ files: [...latest.current.files, { filename, cos_key, cos_url, content_type, size }] });
    } catch (error) {
      log.note('error', `${filename} 上传失败`);
      if (isShown.current && navigation.isFocused()) alertError('上传失败', error, '未知错误');
    } finally {
      if (isShown.current) setProgress(null);
    }
  }
  const picking = (pick: () => Promise<LocalFile | null>, failure: string) => async () => {
    Keyboard.dismiss();
    const file = await pick().catch((error) => {
      alertError('错误', error, failure);
      return null;
    });
    if (file) await upload(file);
  };

  return {
    ...draft,
    progress,
    put,
    letGo,
    forgetSent,
    /** Takes it along to another assistant. */
    moveTo(other: string) {
      left.set(other, latest.current);
      put(BLANK);
    },
    pickImageAttachment: picking(pickPicture, '选择图片失败'),
    pickDocumentAttachment: picking(pickDocumentForAiCreate, '选择文件失败'),
  };
}
