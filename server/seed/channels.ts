/*
 * Opens channels and fills them with episodes made from what is at hand: contents in folders, the
 * batches of a course and the exam notices of the news site. Folders and courses are looked up by
 * title, so they have to be in the store before this runs. `open` stores a channel, one of three
 * helpers adds its episodes, and at the end the learner follows the two channels with an official
 * rank.
 */
import { entryOf, type NewEntry } from '../channels/episodes';
import { SAMPLE_SITE } from '../channels/outside';
import type { Channel } from '../channels/records';
import { daysAgo } from '../clock';
import type { Context } from '../context';
import { COLUMNS } from '../news-site/site';
import type { User } from '../store';
import { learnerOf } from './learner';
import { authorOf } from './people';

const WEEK = 7;

/** Columns and a feed to follow, and one of the learner's own. */
export function seedChannels(context: Context) {
  const { store, channels } = context;
  const learner = learnerOf(store);
  const [lin, zhou] = [authorOf(store, '林知行'), authorOf(store, '周以宁')];
  // A channel can override `is_public`, which stands before the spread, but not its owner or its
  // date, which stand after it.
  const open = (user: User, channel: Pick<Channel, 'title' | 'description'> & Partial<Channel>) =>
    store.channels.add({ is_public: true, ...channel, user_id: user.id, created_at: daysAgo(60) });

  const politics = open(lin, {
    title: '考研政治每周一练',
    description: '每周一期：一份讲义、一组题、一套闪卡，跟着做完就是一轮复习。',
    topic_prompt: '考研政治 马克思主义基本原理',
    official_rank: 2,
  });
  addMaterial(context, politics, '考研政治 · 马原一遍过');
  const notices = open(lin, {
    title: '招考公告速递',
    description: '自动汇总各类考试的报名、准考证和成绩公告，点开就是全文。',
    kind: 'feed',
    official_rank: 1,
    last_fetched_at: daysAgo(1),
    sources: [{ kind: 'rss', url: `${SAMPLE_SITE}exams.xml` }],
    update_strategy: 'scheduled',
    schedule_kind: 'at',
    schedule_expr: '08:00',
  });
  addNotices(context, notices);
  addMaterial(
    context,
    open(zhou, {
      title: '一张图记住一条法',
      description: '法考高频考点，一期一张图。订阅后可以看全部往期。',
      for_followers: true,
    }),
    '法考刑法总则 · 把法条画成图',
  );
  addLessons(context, open(zhou, { title: '每周一条民法典', description: '跟着课程每周更新，点开就学。' }));
  const own = open(learner, {
    title: '小满的备考手记',
    description: '把每周学过的资料攒在一起，方便考前回看。',
    is_public: false,
  });
  // The same title as above but another folder, because `addMaterial` looks among those of the
  // channel's owner.
  addMaterial(context, own, '考研政治 · 马原一遍过');
  for (const { id } of [politics, notices]) channels.follow(learner, id);
}

/** An episode for every few contents; the learner's newest isn't out yet. */
function addMaterial({ store, episodes }: Context, channel: Channel, folder: string, most = 4) {
  const { user_id } = channel;
  const folder_id = store.folders.first({ user_id, title: folder })?.id;
  const own = store.contents.where({ user_id, folder_id, deleted_at: null });
  // Three contents make an episode, and a remainder goes into none: 8 contents give 2 episodes and
  // leave 2 out.
  const weeks = Math.min(most, Math.floor(own.length / 3));
  // Counts down, so the oldest episode is added first. With 4 weeks that one is 22 days old and
  // holds the contents at 9 to 11; the last is a day old and holds those at 0 to 2.
  for (let week = weeks; week > 0; week--) {
    const inside = own.slice(3 * (week - 1), 3 * week);
    const published_at = daysAgo(WEEK * (week - 1) + 1);
    const draft = { title: `${published_at.slice(0, 10)}｜${inside[0]?.title}`, note: NOTE, published_at };
    episodes.add(channel, draft, inside.map(entryOf), channel.is_public || week > 1);
  }
}
const NOTE = '先看讲义，再做题，最后用闪卡过一遍。';

const IN_ONE = 4;
function addNotices({ episodes, store }: Context, channel: Channel) {
  const reports = COLUMNS.exams?.reports() ?? [];
  // Stops where fewer than four are left: 10 reports give episodes from 0 and from 4, and the last
  // two are left out.
  for (let at = 0; at + IN_ONE <= reports.length; at += IN_ONE) {
    const inside = reports.slice(at, at + IN_ONE);
    const entries = inside.map(({ slug, title, summary, content }): NewEntry => {
      const link = `${SAMPLE_SITE}exams/${slug}`;
      store.sourceItems.add({
        channel_id: channel.id,
        link,
        title,
        summary,
        source_kind: 'rss',
        status: 'used',
      });
      // A notice has no content of its own in the store, so its text travels in the entry itself.
      const found = { kind: 'notice', link, source: '招考公告栏', body: content } as const;
      return { ...found, title, description: summary, content_id: null, content_format: null };
    });
    // The episode is dated by the last of its reports but named after the first.
    const published_at = inside.at(-1)?.published_at ?? null;
    const title = `${published_at?.slice(0, 10)}｜${inside[0]?.title} 等 ${IN_ONE} 条`;
    episodes.add(channel, { title, published_at }, entries, true);
  }
}

/** These open as the lessons of their course. */
function addLessons({ store, episodes }: Context, channel: Channel) {
  // The channel and its course are tied by their title alone, so both have to be renamed together.
  const course = store.courses.first({ title: channel.title });
  for (const batch of store.courseBatches.where({ course_id: course?.id ?? 0 })) {
    const node = store.courseNodes.first({ batch_id: batch.id });
    const items = store.nodeItems.where({ node_id: node?.id ?? 0 });
    // Items without a content, or whose content isn't found, drop out here.
    const inside = items.flatMap(({ content_id }) => (content_id && store.contents.get(content_id)) || []);
    const draft = { title: batch.title, note: batch.note, published_at: batch.created_at };
    // A batch without a lesson gets no episode, as there would be nothing to open.
    if (node) episodes.add(channel, { ...draft, primary_node_id: node.id }, inside.map(entryOf), true);
  }
}
