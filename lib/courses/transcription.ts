import type { BiliNodeStatus } from '@/lib/api/media';

const GREEN = { color: '#047857', fill: '#D1FAE5' };
const AMBER = { color: '#B45309', fill: '#FEF3C7' };
const BLUE = { color: '#1D4ED8', fill: '#DBEAFE' };
const RED = { color: '#B91C1C', fill: '#FEE2E2' };
const GREY = { color: '#4B5563', fill: '#F3F4F6' };

const AUDIO = {
  idle: { label: '未就绪', ...GREY },
  pending: { label: '排队中', ...AMBER },
  fetching: { label: '生成中', ...BLUE },
  ready: { label: '已就绪', ...GREEN },
  failed: { label: '准备失败', ...RED },
};
const TRANSCRIPT = {
  idle: { label: '未转写', ...GREY },
  pending: { label: '排队中', ...AMBER },
  running: { label: '生成中', ...BLUE },
  done: { label: '已完成', ...GREEN },
  failed: { label: '失败', ...RED },
};

/** A status that isn't known is shown as it came. */
const badgeOf = (badges: Record<string, typeof AUDIO.idle>, status = 'idle') =>
  badges[status] ?? { label: status, ...GREY };

const isFetching = ({ audio_fetch_status: audio }: BiliNodeStatus) =>
  audio === 'pending' || audio === 'fetching';
export const isTranscribing = ({ transcribe_status: words }: BiliNodeStatus) =>
  words === 'pending' || words === 'running';
/** The server is at work on the sound or the words. */
export const isInProgress = (status: BiliNodeStatus) => isFetching(status) || isTranscribing(status);

const PILLS = {
  usual: { color: '#4338CA', fill: '#EEF2FF', edge: '#C7D2FE' },
  busy: { color: '#1D4ED8', fill: '#EFF6FF', edge: '#BFDBFE' },
  failed: { color: '#B91C1C', fill: '#FEF2F2', edge: '#FECACA' },
};

const hasWords = ({ transcribe_status, text_length = 0 }: BiliNodeStatus) =>
  transcribe_status === 'done' && text_length > 0;

function wordsOf(status: BiliNodeStatus) {
  const { audio_fetch_status: audio, transcribe_status, text_length } = status;
  if (isInProgress(status)) return '生成中…';
  if (hasWords(status)) return `已完成 · ${text_length} 字`;
  if (audio === 'ready') return '已就绪';
  return transcribe_status === 'failed' || audio === 'failed' ? '失败' : badgeOf(AUDIO, audio).label;
}

/** What the pill says in a word or two, and its colours. */
export function pillOf(status: BiliNodeStatus) {
  const hasFailed = status.audio_fetch_status === 'failed' || status.transcribe_status === 'failed';
  const look = hasWords(status) ? 'usual' : isInProgress(status) ? 'busy' : hasFailed ? 'failed' : 'usual';
  return { label: wordsOf(status), ...PILLS[look] };
}

/** The sound first, then the words, and how many there are. */
export function badgesOf({ audio_fetch_status, transcribe_status, text_length = 0 }: BiliNodeStatus) {
  const [audio, words] = [badgeOf(AUDIO, audio_fetch_status), badgeOf(TRANSCRIPT, transcribe_status)];
  return [
    { ...audio, label: `音频: ${audio.label}` },
    { ...words, label: `转写: ${words.label}` },
    ...(text_length > 0 ? [{ ...PILLS.usual, label: `${text_length} 字` }] : []),
  ];
}

function nextStep(status: BiliNodeStatus) {
  const { audio_fetch_status: audio, transcribe_status: words } = status;
  if (words === 'done') return '已完成';
  if (isInProgress(status)) return '生成中…';
  if (audio === 'ready') return '生成本节转写';
  return audio === 'failed' ? '重新准备' : '开始准备音频';
}

function hintOf(status: BiliNodeStatus) {
  if (isFetching(status)) return '正在进行中';
  if (status.audio_fetch_status !== 'ready') return '点主按钮后开始；就绪后可生成本节内容。';
  return hasWords(status) && '已就绪。重做请点「强制重做」';
}

/** What the learner can have done next, or done again, and what there is to know. */
export function stepsOf(status: BiliNodeStatus) {
  const { transcribe_status: words, text_length = 0, transcribe_error, audio_fetch_error } = status;
  return {
    next: nextStep(status),
    canGoOn: words !== 'done' && !isInProgress(status),
    canRedo: words === 'done' || words === 'failed' || text_length > 0,
    hasFailed: Boolean(transcribe_error || audio_fetch_error),
    hint: hintOf(status),
  };
}

const SKIPPED_WORDS: Record<string, string> = {
  not_bili_video: '本节点不是 B 站视频',
  no_audio: '缺少音频记录',
  not_ready: '尚未就绪，请稍后再试',
  already_running: '已经在转写中，无需重复触发',
  already_done: '已经转写完成，需要重做请用「强制重做」',
  has_text: '本节已有文本，需要覆盖请用「强制重做」',
};
const SKIPPED_AUDIO: Record<string, string> = {
  not_bili_video: '本节点不是 B 站视频',
  forbidden: '当前无法入队抓取',
  fetch_in_progress: '抓取任务已在进行中',
  not_idle_or_failed: '当前状态不可重新入队抓取',
  duplicate_task: '已有进行中的抓取任务',
  bad_reference: '课程数据缺少有效的 bvid/cid，无法抓取',
};

type Reason = string | null | undefined;
/** Why the server didn't begin. */
export const whyNoWords = (reason: Reason) => SKIPPED_WORDS[reason ?? ''] ?? `未入队：${reason || '未知'}`;
export const whyNoAudio = (reason: Reason) =>
  SKIPPED_AUDIO[reason ?? ''] ?? `抓取未入队：${reason || '未知'}`;
