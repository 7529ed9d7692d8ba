import { setTimeout as pause } from 'node:timers/promises';
import type {
  BiliCourseAudioFetchResult,
  BiliCourseTranscribeResult,
  BiliEnqueueResult,
  BiliNodeStatus,
} from '@/lib/api/media';
import { eachAlone, untilKept } from '../patience';
import type { Store, User } from '../store';
import { type Video, videoOf } from '../video-site/site';
import type { Course, CourseNode, VideoPart } from './records';

export type VideoLessons = ReturnType<typeof openVideoLessons>;
type Draft = Partial<Omit<Course, 'id' | 'user_id'>>;
type PartOfVideo = Pick<VideoPart, 'bvid' | 'page'> & { title: string };

export const partsOf = ({ id: bvid, parts }: Video): PartOfVideo[] =>
  parts.map(({ title }, place) => ({ bvid, page: place + 1, title }));

const WAITING = ['pending', 'fetching', 'running'];

/** A copy of a lesson begins where the work on the first has come to rest. */
export const atRest = (video: VideoPart | null): VideoPart | null =>
  video && {
    ...video,
    sound: WAITING.includes(video.sound) ? 'idle' : video.sound,
    words: WAITING.includes(video.words) ? 'idle' : video.words,
  };

/** Lessons that are parts of a video: their text is what is said there, once somebody has it written down. */
export function openVideoLessons(store: Store, stepSeconds: number) {
  const { courses, courseNodes, nodeTexts, together } = store;
  let closed = false;

  function note(id: number, fields: Partial<VideoPart>) {
    const video = courseNodes.get(id)?.video;
    if (video) courseNodes.change(id, { video: { ...video, ...fields } });
    return Boolean(video);
  }
  function setText(node_id: number, text: string) {
    const kept = nodeTexts.first({ node_id });
    if (kept) nodeTexts.change(kept.id, { text });
    else nodeTexts.add({ node_id, text });
  }

  /** Takes a lesson from one state to the next, each after a while, for as long as it is there. */
  async function go(id: number, states: (() => Partial<VideoPart>)[]) {
    for (const state of states) {
      await pause(stepSeconds * 1000);
      if (closed || !(await untilKept(() => together(() => note(id, state()))))) return;
    }
  }
  const partOf = ({ bvid, page }: VideoPart) => videoOf(bvid)?.parts[page - 1];

  function fetchSound({ id, video }: CourseNode) {
    if (!video) return;
    note(id, { sound: 'pending', failure: null });
    const fetching = (): Partial<VideoPart> => ({ sound: 'fetching' });
    const end = (): Partial<VideoPart> =>
      partOf(video) ? { sound: 'ready' } : { sound: 'failed', failure: '视频不存在或已被删除' };
    go(id, [fetching, fetching, end]).catch(console.error);
  }
  function writeDown({ id, video }: CourseNode) {
    if (!video) return;
    note(id, { words: 'pending', failure: null });
    const writing = (): Partial<VideoPart> => ({ words: 'running' });
    const end = (): Partial<VideoPart> => {
      const { words } = partOf(video) ?? {};
      if (!words) return { words: 'failed', failure: '没有识别到人声' };
      setText(id, words);
      return { words: 'done' };
    };
    go(id, [writing, writing, end]).catch(console.error);
  }

  // Whatever was under way when the server went down begins anew.
  eachAlone(courseNodes.where({ source_type: 'bili_video' }), (node) => {
    if (node.video && WAITING.includes(node.video.sound)) fetchSound(node);
    if (node.video && WAITING.includes(node.video.words)) writeDown(node);
  });

  const whyNoSound = ({ source_type, video }: CourseNode) => {
    if (source_type !== 'bili_video') return 'not_bili_video';
    if (!video) return 'bad_reference';
    const reasons = { pending: 'duplicate_task', fetching: 'fetch_in_progress', ready: 'already_ready' };
    return { idle: null, failed: null, ...reasons }[video.sound];
  };
  function whyNoWords({ id: node_id, source_type, video }: CourseNode, force = false) {
    if (source_type !== 'bili_video') return 'not_bili_video';
    if (!video) return 'no_audio';
    if (video.sound !== 'ready') return 'not_ready';
    if (WAITING.includes(video.words)) return 'already_running';
    if (force) return null;
    if (video.words === 'done') return 'already_done';
    return nodeTexts.count({ node_id }) ? 'has_text' : null;
  }

  /** Begins with every lesson of a course that nothing speaks against, and counts the reasons of the others. */
  function beginAll(
    { id: course_id }: Course,
    whyNot: (node: CourseNode) => string | null,
    begin: (node: CourseNode) => void,
  ) {
    const nodes = courseNodes.where({ course_id, source_type: 'bili_video' });
    const reasons = nodes.map((node) => {
      const reason = whyNot(node);
      if (!reason) begin(node);
      return reason;
    });
    return (...counted: (string | null)[]) => reasons.filter((reason) => counted.includes(reason)).length;
  }

  return {
    statusOf({ id: node_id, source_type, video }: CourseNode): BiliNodeStatus {
      return {
        source_type,
        audio_fetch_status: video?.sound ?? 'idle',
        transcribe_status: video?.words ?? 'idle',
        text_length: nodeTexts.first({ node_id })?.text.length ?? 0,
        audio_fetch_error: video?.sound === 'failed' ? video.failure : null,
        transcribe_error: video?.words === 'failed' ? video.failure : null,
      };
    },

    fetchSound(node: CourseNode): BiliEnqueueResult {
      const skipped_reason = whyNoSound(node);
      if (!skipped_reason) fetchSound(node);
      return { enqueued: !skipped_reason, skipped_reason };
    },
    writeDown(node: CourseNode, force?: boolean): BiliEnqueueResult {
      const skipped_reason = whyNoWords(node, force);
      if (!skipped_reason) writeDown(node);
      return { enqueued: !skipped_reason, skipped_reason };
    },

    fetchAll(course: Course): BiliCourseAudioFetchResult {
      const count = beginAll(course, whyNoSound, fetchSound);
      return {
        enqueued: count(null),
        skipped_duplicate_task: count('duplicate_task', 'fetch_in_progress'),
        skipped_bad_reference: count('bad_reference'),
      };
    },
    writeDownAll(course: Course): BiliCourseTranscribeResult {
      const count = beginAll(course, whyNoWords, writeDown);
      return {
        enqueued: count(null),
        skipped_not_ready: count('not_ready', 'no_audio'),
        skipped_already: count('already_running', 'already_done', 'has_text'),
      };
    },

    /** A course with a lesson for each of these parts, in their order. */
    addCourse: (user: User, title: string, parts: PartOfVideo[], draft: Draft = {}) =>
      together(() => {
        const course = courses.add({
          title,
          source_type: 'bili_video',
          course_type: 'video_companion',
          status: 'draft',
          ...draft,
          user_id: user.id,
        });
        for (const [sort_order, { title, bvid, page }] of parts.entries())
          courseNodes.add({
            course_id: course.id,
            sort_order,
            node_type: 'lesson',
            title,
            source_type: 'bili_video',
            video: { bvid, page, sound: 'idle', words: 'idle', failure: null },
          });
        return course;
      }),

    close() {
      closed = true;
    },
  };
}
