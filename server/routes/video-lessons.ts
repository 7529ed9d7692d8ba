/*
 * Passes requests for the sound and transcripts of video lessons on to `videoLessons`, for a
 * single node or a whole course. The handlers only settle access through `courses`: seeing a node
 * is enough for its status, while starting work is tied to owning the course.
 */
import type {
  BiliCourseAudioFetchResult,
  BiliCourseTranscribeResult,
  BiliEnqueueResult,
  BiliNodeStatus,
} from '@/lib/api/media';
import type { Context } from '../context';

export function videoLessonRoutes({ route, courses, videoLessons }: Context) {
  route.open('GET /learning/bilibili/nodes/{node_id}/status')<BiliNodeStatus>(({ user, params }) =>
    videoLessons.statusOf(courses.seenNode(user, params.node_id).node),
  );
  route('POST /learning/bilibili/nodes/{node_id}/enqueue-audio-fetch')<BiliEnqueueResult>(
    ({ user, params }) => {
      const { node, course } = courses.seenNode(user, params.node_id);
      // Someone who may see the node but doesn't own its course gets a regular answer with a
      // reason, whereas transcribing goes through `ownNode` from the start.
      if (course.user_id !== user.id) return { enqueued: false, skipped_reason: 'forbidden' };
      return videoLessons.fetchSound(node);
    },
  );
  route('POST /learning/bilibili/nodes/{node_id}/transcribe')<BiliEnqueueResult>(({ user, params, query }) =>
    videoLessons.writeDown(courses.ownNode(user, params.node_id).node, query.flag('force')),
  );
  route('POST /learning/bilibili/courses/{course_id}/enqueue-audio-fetch')<BiliCourseAudioFetchResult>(
    ({ user, params }) => videoLessons.fetchAll(courses.own(user, params.course_id)),
  );
  route('POST /learning/bilibili/courses/{course_id}/transcribe-batch')<BiliCourseTranscribeResult>(
    ({ user, params }) => videoLessons.writeDownAll(courses.own(user, params.course_id)),
  );
}
