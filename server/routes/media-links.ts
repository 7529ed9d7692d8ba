/*
 * Looks up a pasted link and either previews it or makes study material of it. The parse routes
 * only report what was found, while the two Bilibili imports turn the link into a list of parts
 * and create a course from it. Importing a single video or podcast episode starts two tasks at
 * once, joined by one promise: the first settles it with the transcript, the second waits for it
 * before making questions. A link that leads nowhere is answered with NOT_FOUND as an ordinary
 * result, not thrown.
 */
import type {
  BilibiliImportResult,
  BilibiliVideoPreview,
  bilibiliApi,
  MediaLinkPreview,
  mediaSingleApi,
} from '@/lib/api/media';
import { nounOf, taskTypeOf } from '@/lib/generation/task-types';
import type { Context } from '../context';
import { partsOf } from '../courses/videos';
import { kindsOf } from '../generation/kinds';
import type { Source } from '../generation/sources';
import { toldOf } from '../generation/tasks';
import { Refusal, refuse } from '../refusal';
import type { User } from '../store';
import { collectionOf, podcastIn, secondsOf, type Video, videoIn } from '../video-site/site';

type Answer<Call extends (...params: never[]) => Promise<unknown>> = Awaited<ReturnType<Call>>;

const NOT_FOUND = { success: false, error: '内容不存在或暂时无法访问，请检查链接' };

const videoPreview = (video: Video): BilibiliVideoPreview => {
  const { title, author, collection, parts } = video;
  const episodes = collectionOf(video);
  // Here cid carries the page number. The course import compares the selected_cids it receives
  // with each part's page, so the two have to change together.
  return {
    title,
    author_name: author,
    page_count: parts.length,
    pages: partsOf(video).map(({ title, page }) => ({ cid: page, page, part: title })),
    collection: collection
      ? { title: collection, total: episodes.length, episodes: episodes.map(({ title }) => ({ title })) }
      : null,
  };
};

/** Links to videos and podcasts, and what can be made of them. */
export function mediaLinkRoutes(context: Context) {
  const { route, tasks, contents, videoLessons, models, making } = context;
  const { question_study } = kindsOf(context);

  route('POST /learning/bilibili/parse')<Answer<typeof bilibiliApi.parse>>(({ body }) => {
    const video = videoIn(body.text('url') ?? '');
    return video ? { success: true, video: videoPreview(video) } : NOT_FOUND;
  });

  route('POST /learning/bilibili/import-course')<BilibiliImportResult>(({ user, body }) => {
    const video = videoIn(body.text('url') ?? '');
    if (!video) return NOT_FOUND;
    const parts = partsOf(video);
    // An id that matches no page drops out, because flatMap flattens the empty array: with pages 1
    // to 3, the ids 3, 9, 1 give parts 3 and 1. If nothing is left, the whole video is imported.
    const chosen = body.ids('selected_cids').flatMap((cid) => parts.find(({ page }) => page === cid) ?? []);
    return added(user, body.text('title_hint') || video.title, chosen.length ? chosen : parts);
  });
  route('POST /learning/bilibili/import-collection')<BilibiliImportResult>(({ user, body }) => {
    const video = videoIn(body.text('url') ?? '');
    if (!video) return NOT_FOUND;
    if (!video.collection) return { success: false, error: '这个视频不属于任何合集' };
    // Each video of the collection becomes one part, represented by its page 1, whatever further
    // pages it has.
    const parts = collectionOf(video).map(({ id: bvid, title }) => ({ bvid, page: 1, title }));
    return { ...added(user, video.collection, parts), collection_title: video.collection };
  });
  function added(user: User, title: string, parts: ReturnType<typeof partsOf>): BilibiliImportResult {
    const { id: course_id } = videoLessons.addCourse(user, title, parts);
    return { success: true, course_id, title, node_count: parts.length };
  }

  /** Whatever one link leads to: a video, else an episode of a podcast. */
  function mediaIn(text = '') {
    // A podcast is looked for only when no video was found. The isVideo flag keeps that outcome,
    // which later decides the platform and the task type.
    const video = videoIn(text);
    const media = video ?? podcastIn(text);
    return media && { ...media, isVideo: Boolean(video) };
  }
  route('POST /learning/media/parse-single')<Answer<typeof mediaSingleApi.parse>>(({ body }) => {
    const media = mediaIn(body.text('url'));
    if (!media) return NOT_FOUND;
    const preview: MediaLinkPreview = {
      platform: media.isVideo ? 'bilibili' : 'xiaoyuzhou',
      title: media.title,
      author_name: media.author,
      duration_seconds: secondsOf(media),
    };
    return { success: true, preview };
  });

  route('POST /learning/media/import-single-content')<Answer<typeof mediaSingleApi.importSingleContent>>(
    ({ user, body }) => {
      const media = mediaIn(body.text('url'));
      if (!media) return NOT_FOUND;
      const title = body.text('title_hint') || media.title;
      const text = media.parts.map(({ words }) => words).join('\n\n');
      const begin = { title, params: toldOf(body) };
      const place = { user_id: user.id, folder_id: null };

      // A promise runs its executor at once, so both placeholders have been replaced before the
      // first task can call them.
      let heard = (_: string) => {};
      let fail = (_: Refusal) => {};
      const words = new Promise<string>((resolve, reject) => {
        heard = resolve;
        fail = reject;
      });
      const listening = tasks.start(
        user,
        { ...begin, task_type: media.isVideo ? 'bili_audio_fetch' : 'podcast_audio_fetch' },
        async (tell) => {
          // Any failure in here, an empty transcript included, must also reject the shared
          // promise, or the question task would wait forever. It gets a message of its own, while
          // the rethrown error ends this task with the real reason.
          try {
            await tell('正在抓取音频...');
            await tell('正在转写...');
            if (!text) refuse(400, '没有识别到人声');
          } catch (error) {
            fail(new Refusal(409, '音频没有转写完成，无法生成问题导览'));
            throw error;
          }
          // This lets the question task go on. It takes the text from the promise, so it doesn't
          // depend on the transcript having been added to the contents.
          heard(text);
          return () => {
            contents.add(place, { title: `${title} - 文字稿`, content_format: 'txt', text });
            return { content_id: null, item_count: 1 };
          };
        },
      );

      const source: Source = {
        user_id: user.id,
        title,
        read: async () => ({ pages: [await words], firstPage: 1 }),
        made: () => [],
        // Since made is spread last, a source_type of its own would replace ai_generate.
        add: (made) => ({ content: contents.add(place, { source_type: 'ai_generate', ...made }) }),
      };
      const guide = `${title} - 问题导览`;
      const model = models.chosen(user);
      const asked = tasks.start(
        user,
        { ...begin, title: guide, task_type: 'question_study' },
        async (tell, signal) => {
          // Reading comes before the message, so that generation isn't announced while the
          // transcript is still pending. If listening failed, the rejection surfaces here and ends
          // this task too.
          const read = await source.read({});
          await tell(`正在生成${nounOf(taskTypeOf('question_study'))}...`);
          const make = making(user, model, { tell, signal });
          return question_study({ make, source, title: guide, ...read }, {});
        },
        models.lineOf(model),
      );
      return {
        success: true,
        audio_fetch_task_id: listening.task_id,
        question_study_task_id: asked.task_id,
      };
    },
  );
}
