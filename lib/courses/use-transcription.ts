/*
 * Has a lesson's audio fetched and its words made on the server, and follows how far that is. One
 * loaded status drives it all: while it counts as in progress and the screen is focused it is
 * asked for again on a timer, and changes in transcribe_status are told to the learner. Both
 * actions want a sign-in first.
 */
import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { type BiliNodeStatus, bilibiliApi } from '@/lib/api/media';
import { useLoad } from '@/lib/load';
import { alert } from '@/lib/platform/dialog';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { useBusy } from '@/lib/use-busy';
import { isInProgress, whyNoAudio, whyNoWords } from './transcription';

const EVERY_MS = 4000;
/**
 * Counted from the start of the first wait, so one stretch of asking makes about 90 requests at
 * most: 360000 / 4000.
 */
const LONGEST_MS = 360_000;

const tell = (message: string) => alert('提示', message);
const mayAsk = () => signedInFirst('请先登录', '登录后可转写音频');
const refused = (otherwise: string) => ({ failed: '提示', otherwise });

/** How far the words of a lesson's video are, and what has them made. `onDone` is called once they are there. */
export function useTranscription(courseId: number, nodeId: number, onDone: () => void) {
  const { data: status, change, reload } = useLoad(bilibiliApi.getNodeStatus, { node_id: nodeId });
  useAskingAgain(nodeId, Boolean(status && isInProgress(status)), reload);
  useNews(nodeId, status, onDone);

  // Writes into the loaded status itself, since polling and news both read it there. A 'pending'
  // put here is also the earlier state that a later 'done' is compared with.
  const begun = (fields: Partial<BiliNodeStatus>) => change((before) => ({ ...before, ...fields }));

  async function fetchAudio(force: boolean) {
    const { enqueued, skipped_reason } = await bilibiliApi.enqueueNodeAudioFetch({ node_id: nodeId });
    // The server has the audio already, so this goes on to the words with the same force and tells
    // nothing of the fetch.
    if (!enqueued && skipped_reason === 'already_ready') return transcribe(force);
    if (enqueued) begun({ audio_fetch_status: 'pending' });
    else reload();
    tell(enqueued ? (force ? '已重新入队音频抓取' : '音频抓取任务已入队') : whyNoAudio(skipped_reason));
  }
  async function transcribe(force: boolean) {
    const { enqueued, skipped_reason } = await bilibiliApi.transcribeNode({
      node_id: nodeId,
      force: force || undefined,
    });
    if (enqueued) begun({ transcribe_status: 'pending' });
    else reload();
    tell(enqueued ? (force ? '已强制重新入队转写' : '本节转写任务已入队') : whyNoWords(skipped_reason));
  }
  // With no status loaded yet it takes the audio path, which still reaches transcribe through
  // 'already_ready'.
  const node = useBusy(async (force: boolean) => {
    if (!(await mayAsk())) return;
    await (status?.audio_fetch_status === 'ready' ? transcribe(force) : fetchAudio(force));
  }, refused('提交失败'));

  const course = useBusy(async () => {
    if (!(await mayAsk())) return;
    const course_id = courseId;
    // A failed audio request becomes null and drops out of the message, so the words are still
    // asked for.
    const audio = await bilibiliApi.enqueueCourseAudioFetch({ course_id }).catch(() => null);
    const words = await bilibiliApi.transcribeCourseBatch({ course_id });
    reload();
    const fetching =
      audio?.enqueued &&
      `抓取入队 ${audio.enqueued}（重复 ${audio.skipped_duplicate_task}、无效引用 ${audio.skipped_bad_reference}）；`;
    tell(
      `${fetching || ''}转写入队 ${words.enqueued}（未就绪 ${words.skipped_not_ready}、跳过 ${words.skipped_already}）`,
    );
  }, refused('整门课处理失败'));

  return { status, node, course };
}

/** Asks for the status again and again while the server is at work, each time once the last answer has come. */
function useAskingAgain(nodeId: number, isWorking: boolean, reload: () => Promise<unknown>) {
  const isSeen = useIsFocused();
  const ask = useEffectEvent(reload);
  useEffect(() => {
    if (!isWorking || !isSeen || !nodeId) return;
    const began = Date.now();
    let timer = setTimeout(again, EVERY_MS);
    let isOver = false;
    async function again() {
      await ask();
      // Cleanup may run while ask is awaited, when no timer is pending to clear; isOver then keeps
      // the chain from going on.
      if (!isOver && Date.now() - began < LONGEST_MS) timer = setTimeout(again, EVERY_MS);
    }
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [nodeId, isWorking, isSeen]);
}

/** Tells of words that are there, or can't be, when they weren't so before. */
function useNews(nodeId: number, status: BiliNodeStatus | undefined, onDone: () => void) {
  const words = status?.transcribe_status;
  const last = useRef({ nodeId, words });
  const done = useEffectEvent(onDone);
  useEffect(() => {
    const { current: before } = last;
    if (!words) return;
    last.current = { nodeId, words };
    // The first state seen of a lesson is only remembered: 'pending' to 'done' is told, but
    // opening a lesson that is 'done' already stays silent.
    if (before.nodeId !== nodeId || !before.words || before.words === words) return;
    if (words === 'failed') tell('解析失败联系客服');
    if (words !== 'done') return;
    tell('本节转写已完成');
    done();
  }, [nodeId, words]);
}
