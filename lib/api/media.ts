/*
 * Describes the server calls that bring Bilibili videos and other media links into the app, with
 * the shapes of their answers. A link is parsed for a preview first; importing then sends the url
 * again, not the preview. Sound and words of a Bilibili lesson are fetched as separate tasks, for
 * one node or for a whole course, and the node's status tells how far both have got.
 */
import { call } from './call';
import { ifAny, list, record } from './complete';

/**
 * A refusal can arrive as an ordinary answer, so look at `success` before using the optional
 * fields next to it.
 */
type Outcome = { success: boolean; error?: string | null };

export type BilibiliVideoPreview = {
  title: string;
  cover_url?: string | null;
  author_name?: string | null;
  page_count?: number;
  pages: { cid: number; page: number; part: string }[];
  /** Only for a video that belongs to one. */
  collection?: { title: string; total?: number; episodes?: { title: string }[] } | null;
};
export type BilibiliImportResult = Outcome & {
  course_id?: number;
  title?: string;
  collection_title?: string;
  node_count?: number;
};

/** How far the sound of a lesson's video has got, and its words. */
export type BiliNodeStatus = {
  source_type?: string | null;
  /**
   * The sound ends in 'ready' but the words end in 'done', so one check cannot serve both fields.
   */
  audio_fetch_status?: 'idle' | 'pending' | 'fetching' | 'ready' | 'failed';
  transcribe_status?: 'idle' | 'pending' | 'running' | 'done' | 'failed';
  text_length?: number;
  audio_fetch_error?: string | null;
  transcribe_error?: string | null;
};
/**
 * Here `enqueued` is a yes or no; the results for a whole course use the same name for a number.
 */
export type BiliEnqueueResult = { enqueued: boolean; skipped_reason?: string | null };
export type BiliCourseAudioFetchResult = {
  enqueued: number;
  skipped_duplicate_task: number;
  skipped_bad_reference: number;
};
export type BiliCourseTranscribeResult = {
  enqueued: number;
  skipped_not_ready: number;
  skipped_already: number;
};

type ParsedVideo = Outcome & { video?: BilibiliVideoPreview | null };
/**
 * `video` may be null, so its reader is wrapped in `ifAny`; the inner one covers `pages`, which
 * the type promises as a list.
 */
const parsed = record<ParsedVideo>({ video: ifAny(record<BilibiliVideoPreview>({ pages: list() })) });
const fetching = record<BiliCourseAudioFetchResult>({
  enqueued: 0,
  skipped_duplicate_task: 0,
  skipped_bad_reference: 0,
});
const transcribing = record<BiliCourseTranscribeResult>({
  enqueued: 0,
  skipped_not_ready: 0,
  skipped_already: 0,
});

/**
 * The type arguments behind each `call` are gone at run time and check nothing; only an `answer`
 * reader looks at what was sent.
 */
export const bilibiliApi = {
  parse: call('POST /learning/bilibili/parse', { answer: parsed })<ParsedVideo, { url: string }>,
  importCourse: call('POST /learning/bilibili/import-course', { defaults: { use_ai_organize: false } })<
    BilibiliImportResult,
    { url: string; title_hint?: string | null; selected_cids?: number[]; use_ai_organize?: boolean }
  >,
  importCollection: call('POST /learning/bilibili/import-collection')<
    BilibiliImportResult,
    { url: string; title_hint?: string | null }
  >,
  getNodeStatus: call('GET /learning/bilibili/nodes/{node_id}/status')<BiliNodeStatus>,
  enqueueNodeAudioFetch: call(
    'POST /learning/bilibili/nodes/{node_id}/enqueue-audio-fetch',
  )<BiliEnqueueResult>,
  transcribeNode: call('POST /learning/bilibili/nodes/{node_id}/transcribe', { inQuery: true })<
    BiliEnqueueResult,
    { force?: boolean }
  >,
  enqueueCourseAudioFetch: call('POST /learning/bilibili/courses/{course_id}/enqueue-audio-fetch', {
    answer: fetching,
  })<BiliCourseAudioFetchResult>,
  transcribeCourseBatch: call('POST /learning/bilibili/courses/{course_id}/transcribe-batch', {
    answer: transcribing,
  })<BiliCourseTranscribeResult>,
};

/** One video or one podcast episode. */
export type MediaLinkPreview = {
  /** "bilibili" for a video; everything else is a podcast. */
  platform: string;
  title: string;
  cover_url?: string | null;
  author_name?: string | null;
  duration_seconds?: number | null;
  web_url?: string | null;
};

/**
 * Neither call names an `answer` reader, so the preview and both task ids can be absent as well as
 * null.
 */
export const mediaSingleApi = {
  parse: call('POST /learning/media/parse-single')<
    Outcome & { preview?: MediaLinkPreview | null },
    { url: string }
  >,
  /** Answers the tasks that fetch its words, and that write the questions once they are there. */
  importSingleContent: call('POST /learning/media/import-single-content')<
    Outcome & { audio_fetch_task_id?: string | null; question_study_task_id?: string | null },
    { url: string; title_hint?: string | null }
  >,
};
