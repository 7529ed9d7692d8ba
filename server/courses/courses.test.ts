// @vitest-environment node

import { expect, test } from 'vitest';
import type { Course, CourseNode, TimelineBatchPage } from '@/lib/api/courses';
import type { ContentItem } from '@/lib/api/library';
import type { SharedThing, ShareRedirectLink } from '@/lib/api/share-links';
import type { StudyFavorite, StudyOverview } from '@/lib/api/study-records';
import { testServer } from '../test';

const { signIn, guest, asker, store, courses, contents, flashcards } = await testServer();
type Person = Awaited<ReturnType<typeof signIn>>;

const lesson = (title: string) => ({ title, pages: { start: 1, end: 1 }, text: `${title}的正文` });

/** Two chapters of two lessons each, which everybody may join. */
async function publicCourse() {
  const author = await signIn();
  const user = store.users.get(author.user.id);
  if (!user) throw new Error('nobody');
  const chapters = [
    { title: '第一章', lessons: [lesson('甲'), lesson('乙')] },
    { title: '第二章', lessons: [lesson('丙'), lesson('丁')] },
  ];
  return { author, course: courses.add(user, { title: '宪法', is_public: true }, chapters) };
}
const nodesOf = async ({ ask }: Person, id: number) =>
  (await ask<CourseNode[]>(`GET /learning/courses/${id}/nodes`)).body;
const openNode = ({ ask }: Person, id: number) => ask<CourseNode>(`GET /learning/nodes/${id}`);
const named = (nodes: CourseNode[], title: string) =>
  nodes.find((node) => node.title === title) ?? expect.fail(`no ${title}`);

test('a visitor reads two lessons, joins a copy, follows it and leaves it', async () => {
  const { author, course } = await publicCourse();
  const visitor = await signIn();
  const get = async () => (await visitor.ask<Course>(`GET /learning/courses/${course.id}`)).body;
  expect(await get()).toMatchObject({ viewer_relationship: 'none', learner_count: 1, node_count: 4 });

  const outline = await nodesOf(visitor, course.id);
  const open = await Promise.all(
    ['甲', '乙', '丙'].map((title) => openNode(visitor, named(outline, title).id)),
  );
  expect(open.map(({ status }) => status)).toEqual([200, 200, 403]);
  const read = (node?: CourseNode, ask = visitor.ask) =>
    ask<ContentItem>(`GET /study/contents/${node?.items?.[0]?.content_id}`);
  expect((await read(open[0]?.body)).body).toMatchObject({ text_content: '甲的正文', can_edit: false });
  const { body: locked } = await openNode(author, named(outline, '丙').id);
  expect((await read(locked)).status).toBe(404);
  expect([await read(open[0]?.body, guest), await read(locked, guest)]).toMatchObject([
    { status: 200 },
    { status: 401 },
  ]);

  const join = () => visitor.ask<{ course: Course }>(`POST /learning/courses/${course.id}/fork`);
  const copy = (await join()).body.course;
  expect((await join()).body.course.id).toBe(copy.id);
  expect(copy).toMatchObject({
    forked_from_id: course.id,
    status: 'fork_copy',
    author_user_id: author.user.id,
  });
  expect(await get()).toMatchObject({ learner_count: 2, viewer_fork_course_id: copy.id });
  expect((await read(locked)).status).toBe(200);

  const own = await nodesOf(visitor, copy.id);
  expect(own.map(({ title, status, path }) => [title, status, path?.split('.').length])).toEqual([
    ['第一章', 'unlocked', 1],
    ['甲', 'unlocked', 2],
    ['乙', 'locked', 2],
    ['第二章', 'locked', 1],
    ['丙', 'locked', 2],
    ['丁', 'locked', 2],
  ]);
  const first = (await openNode(visitor, named(own, '甲').id)).body;
  await visitor.ask(`POST /learning/nodes/${first.id}/start`);
  expect(named(await nodesOf(visitor, copy.id), '甲').status).toBe('in_progress');
  await visitor.ask(
    `POST /learning/items/${first.items?.[0]?.id}/progress?progress_percent=100&completed=true`,
  );
  const after = await nodesOf(visitor, copy.id);
  expect(['甲', '乙', '丙'].map((title) => named(after, title).status)).toEqual([
    'completed',
    'unlocked',
    'locked',
  ]);
  const [listed] = (await visitor.ask<Course[]>('GET /learning/courses?include_public=false')).body;
  expect(listed?.user_progress).toEqual({ total_nodes: 4, completed_nodes: 1 });
  expect(named(await nodesOf(author, course.id), '甲').status, 'the author has read nothing').toBe(
    'unlocked',
  );

  const privately = `GET /learning/nodes/${named(own, '乙').id}`;
  expect((await guest(privately)).status).toBe(404);
  expect((await asker('run out')(privately)).status, 'may ask again once it is renewed').toBe(401);

  await visitor.ask(`DELETE /learning/courses/${copy.id}`);
  expect(await get()).toMatchObject({ learner_count: 1, viewer_relationship: 'none' });
  expect((await openNode(author, named(outline, '丙').id)).body.text_content).toBe('丙的正文');
});

test('who follows a course writes lessons of their own in it, and leaves its author’s as they are', async () => {
  const { author, course } = await publicCourse();
  const learner = await signIn();
  const copy = (await learner.ask<{ course: Course }>(`POST /learning/courses/${course.id}/fork`)).body
    .course;
  const write = async ({ ask }: Person, id: number, text: string) =>
    (await ask(`PUT /learning/nodes/${id}/text`, { text })).status;
  const { id } = named(await nodesOf(learner, copy.id), '甲');
  expect(await write(learner, id, '改写')).toBe(404);
  expect(await write(author, named(await nodesOf(author, course.id), '甲').id, '改正')).toBe(200);
  expect((await openNode(learner, id)).body.text_content).toBe('改正');

  const node = { course_id: copy.id, title: '我的笔记' };
  const { body: own } = await learner.ask<CourseNode>('POST /learning/nodes', node);
  expect([await write(learner, own.id, ' '), await write(author, own.id, '别人的')]).toEqual([400, 404]);
  for (const text of ['初稿', '定稿']) await write(learner, own.id, text);
  expect((await openNode(learner, own.id)).body).toMatchObject({
    text_content: '定稿',
    items: [{ item_type: 'text' }],
  });
});

test('what a copy still gives to read outlives the original', async () => {
  const { author, course } = await publicCourse();
  const learner = await signIn();
  const copy = (await learner.ask<{ course: Course }>(`POST /learning/courses/${course.id}/fork`)).body
    .course;
  await author.ask(`DELETE /learning/courses/${course.id}`);
  const { body: left } = await learner.ask<Course>(`GET /learning/courses/${copy.id}`);
  expect(left, 'the learner has not written it').toMatchObject({ author_user_id: 0, author_name: '' });
  const { id } = named(await nodesOf(learner, copy.id), '丁');
  expect((await openNode(learner, id)).body.text_content).toBe('丁的正文');
  await learner.ask(`DELETE /learning/courses/${copy.id}`);
  expect(store.contents.count({ title: '丁', user_id: author.user.id })).toBe(0);
});

test('cards that were starred in a course show again once it has been joined again', async () => {
  const { author, course } = await publicCourse();
  const { ask } = await signIn();
  const place = { user_id: author.user.id, folder_id: null };
  const deck = contents.add(place, { title: '小卡', content_format: 'flashcard' });
  flashcards.fill(deck, [{ title: null, cards: [{ front: '物质', back: '' }] }]);
  const { id: node_id } = store.courseNodes.first({ title: '丙', course_id: course.id }) ?? expect.fail();
  store.nodeItems.add({ node_id, content_id: deck.id, title: '小卡', item_type: 'flashcard' });
  const join = async () =>
    (await ask<{ course: Course }>(`POST /learning/courses/${course.id}/fork`)).body.course.id;
  const stars = async () => {
    const { favorites } = (await ask<StudyOverview>('GET /study/overview?since=2026-03-01')).body;
    const { body } = await ask<StudyFavorite[]>('GET /study/favorites');
    expect(favorites).toBe(body.length);
    return favorites;
  };

  const course_id = await join();
  const item_id = store.flashcards.first({ content_id: deck.id })?.id;
  await ask('POST /study/favorites', { item_type: 'flashcard', item_id, course_id });
  expect(await stars()).toBe(1);
  await ask(`DELETE /learning/courses/${course_id}`);
  expect(await stars(), 'nobody could open them').toBe(0);
  await join();
  expect(await stars()).toBe(1);
});

test('who hands on a course that they joined leads others to the original', async () => {
  const { author, course } = await publicCourse();
  const learner = await signIn();
  const { body } = await learner.ask<{ course: Course }>(`POST /learning/courses/${course.id}/fork`);
  const copy = { kind: 'course', target_id: String(body.course.id) };
  const { code } = (await learner.ask<ShareRedirectLink>('POST /share-redirect', copy)).body;
  const opened = await author.ask<SharedThing>(`GET /share-redirect/${code}`);
  expect(opened.body.path).toBe(`/course/${course.id}`);
});

test('the document of a course opens to those who joined', async () => {
  const { author, course } = await publicCourse();
  const visitor = await signIn();
  const form = new FormData();
  form.append('file', new File(['宪法全文'], '宪法.txt'));
  const { body: file } = await author.ask<ContentItem>('POST /study/contents/upload', form);
  const source = store.contents.get(file.id);
  store.courses.change(course.id, { source_file: source?.file, source_content_id: file.id });

  const sourceOf = async (id: number) => {
    const { source_file_url, source_content_id } = (await visitor.ask<Course>(`GET /learning/courses/${id}`))
      .body;
    const { status } = await visitor.ask(`GET /study/contents/${file.id}`);
    return [source_file_url, source_content_id, status];
  };
  expect(await sourceOf(course.id)).toEqual([null, null, 404]);
  const { body } = await visitor.ask<{ course: Course }>(`POST /learning/courses/${course.id}/fork`);
  expect(await sourceOf(body.course.id)).toEqual([file.file_url, file.id, 200]);
});

test('only the owner changes the outline, in which nothing can vanish', async () => {
  const { author, course } = await publicCourse();
  const stranger = await signIn();
  const outline = await nodesOf(author, course.id);
  const [one, two] = [named(outline, '第一章'), named(outline, '第二章')];
  const add = (person: Person, parent_id: number, title: string, node_type = 'chapter') =>
    person.ask<CourseNode>('POST /learning/nodes', { course_id: course.id, parent_id, title, node_type });
  expect((await add(stranger, one.id, '闯入')).status).toBe(403);
  const inner = (await add(author, one.id, '小节目录')).body;
  await add(author, inner.id, '戊', 'lesson');

  const move = (id: number, parent_id: number) => author.ask(`PUT /learning/nodes/${id}`, { parent_id });
  expect((await move(one.id, inner.id)).status).toBe(400);
  expect((await move(one.id, one.id)).status).toBe(400);
  await move(inner.id, two.id);
  const moved = await nodesOf(author, course.id);
  expect(moved.map(({ title }) => title)).toEqual([
    '第一章',
    '甲',
    '乙',
    '第二章',
    '丙',
    '丁',
    '小节目录',
    '戊',
  ]);
  expect(named(moved, '戊').path).toBe(`${two.id}.${inner.id}.${named(moved, '戊').id}`);

  const boss = { title: '终点', node_type: 'boss' };
  expect((await author.ask<CourseNode>(`PUT /learning/nodes/${inner.id}`, boss)).body).toMatchObject(boss);

  await author.ask(`DELETE /learning/nodes/${two.id}`);
  expect((await nodesOf(author, course.id)).map(({ title }) => title)).toEqual(['第一章', '甲', '乙']);
});

test('a lesson that becomes a chapter is learnt no more, until it is a lesson again', async () => {
  const { author, course } = await publicCourse();
  const lesson = named(await nodesOf(author, course.id), '甲');
  const { items } = (await openNode(author, lesson.id)).body;
  await author.ask(`POST /learning/items/${items?.[0]?.id}/progress?completed=true`);
  const counts = async (node_type: string) => {
    await author.ask(`PUT /learning/nodes/${lesson.id}`, { node_type });
    const { path_structure_count, user_progress } = (
      await author.ask<Course>(`GET /learning/courses/${course.id}`)
    ).body;
    return [path_structure_count, user_progress?.completed_nodes, user_progress?.total_nodes];
  };
  // What lies within a chapter is none of the course's own.
  expect(await counts('chapter')).toEqual([2, 0, 3]);
  expect(await counts('lesson')).toEqual([2, 1, 4]);
});

test('a timeline pages to its end without gap or repeat', async () => {
  const { author, course } = await publicCourse();
  for (let day = 1; day <= 5; day++) {
    const { id: batch_id } = store.courseBatches.add({ course_id: course.id, title: `第 ${day} 次` });
    store.courseNodes.add({ course_id: course.id, title: `更新 ${day}`, node_type: 'lesson', batch_id });
  }
  const titles: (string | null | undefined)[] = [];
  let cursor: string | null | undefined = '';
  for (let pages = 0; cursor !== null && pages < 9; pages++) {
    const query = `limit=2${cursor && `&cursor=${cursor}`}`;
    const page: TimelineBatchPage = (
      await author.ask<TimelineBatchPage>(`GET /learning/courses/${course.id}/timeline-batches?${query}`)
    ).body;
    titles.push(...page.items.flatMap(({ entries }) => entries.map(({ title }) => title)));
    cursor = page.next_cursor;
  }
  expect(titles).toEqual(['更新 5', '更新 4', '更新 3', '更新 2', '更新 1', '甲', '乙', '丙', '丁']);
});

test('only what is published can be public', async () => {
  const { author, course } = await publicCourse();
  const set = (body: object) =>
    author.ask<Course>(`POST /learning/courses/${course.id}/set-visibility`, body);
  expect((await set({ status: 'draft' })).body).toEqual({ status: 'draft', is_public: false });
  expect((await set({ is_public: true })).status).toBe(400);
  expect((await set({ status: 'published', is_public: true })).body.is_public).toBe(true);
});
