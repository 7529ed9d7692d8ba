import { daysAgo } from '../clock';
import type { Context } from '../context';
import type { VideoPart } from '../courses/records';
import { partsOf } from '../courses/videos';
import { videoOf } from '../video-site/site';
import { learnerOf } from './learner';
import { authorOf } from './people';

const BVID = 'BV1dZ4y1c7Lt';
/** How far its lessons are; the others haven't been begun. */
const BEGUN: Partial<VideoPart>[] = [{ sound: 'ready', words: 'done' }, { sound: 'ready' }];

/** A course to join whose lessons are parts of a video. Nobody speaks in the last. */
export function seedVideoCourse({ store, courses, videoLessons }: Context) {
  const video = videoOf(BVID);
  if (!video) throw new Error(`${BVID} is missing`);
  const course = videoLessons.addCourse(authorOf(store, '陈书白'), video.title, partsOf(video), {
    description: '跟着视频学会电流、电压、电阻和电功率，每一节都能转成文字再练习。',
    category: '高中物理',
    status: 'published',
    is_public: true,
    icon: '🔌',
    created_at: daysAgo(20),
    updated_at: daysAgo(9),
  });
  const lessons = store.courseNodes.where({ course_id: course.id }, { by: 'sort_order' });
  for (const [place, begun] of BEGUN.entries()) {
    const lesson = lessons[place];
    if (!lesson?.video) continue;
    store.courseNodes.change(lesson.id, { video: { ...lesson.video, ...begun } });
    const text = video.parts[place]?.words;
    if (begun.words === 'done' && text) store.nodeTexts.add({ node_id: lesson.id, text });
  }
  const { id } = courses.join(learnerOf(store), course);
  store.courses.change(id, { created_at: daysAgo(3) });
}
