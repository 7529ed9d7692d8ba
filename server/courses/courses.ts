/*
 * Decides who may see, open, join and change a course, and does the writes that create, copy and
 * delete one. Joining clones the course row with its batches, nodes, items, texts and bank links
 * into a second course that points back through `forked_from_id`, while the contents stay shared
 * by id. The access checks build on each other: a course must be visible before ownership is
 * asked, and ownership of a node starts from being able to open it. A rule registered with
 * `contents` extends the same checks to single contents, so a change in one place shifts both.
 */
import type { Course as CourseItem } from '@/lib/api/courses';
import { DIRECTORIES } from '@/lib/courses/outline';
import { isFound } from '@/lib/discover/exam-names';
import { now } from '../clock';
import { addressOf } from '../files';
import type { Leftovers } from '../leftovers';
import type { Contents } from '../library/contents';
import type { ChapterDraft } from '../making/courses/course';
import { gone, refuse } from '../refusal';
import { type Shown, without } from '../shown';
import type { Store, User } from '../store';
import { freeNodes } from './outline';
import type { Course, CourseNode, NodeItem } from './records';
import { atRest } from './videos';

type Draft = Pick<Course, 'title'> & Partial<Omit<Course, 'id' | 'user_id'>>;

export type Courses = ReturnType<typeof openCourses>;

/** Courses: who sees them, how they are joined, and how they come and go. */
export function openCourses(store: Store, contents: Contents, leftovers: Leftovers) {
  const { courses, courseNodes, courseBatches, nodeItems, nodeTexts, bankLinks, together } = store;

  // Both are tested because `add` stores the flags of a draft as they come; only `setVisibility`
  // ties one to the other.
  const isOpen = ({ is_public, status }: Course) => is_public && status === 'published';
  /** The copy that a learner follows. */
  const copyOf = (user: User | null, { id }: Course) =>
    user ? courses.first({ user_id: user.id, forked_from_id: id }) : undefined;

  function seen(user: User | null, id: number) {
    const course = courses.get(id);
    // A learner keeps sight of a course that was closed after they joined, through their copy.
    // Without a user, `user?.id` is undefined and matches no owner, so only open courses remain.
    // Hidden and missing courses get the same answer.
    const isTheirs = course && (course.user_id === user?.id || isOpen(course) || copyOf(user, course));
    return isTheirs ? course : gone('课程不存在');
  }
  function own(user: User, id: number) {
    const course = seen(user, id);
    // The 403 is reached only for a course that the user can see already; a hidden one is answered
    // by `seen` as missing. Learners own their copies, so they pass here for those.
    return course.user_id === user.id ? course : refuse(403, '无权修改该课程');
  }
  const hasJoined = (user: User | null, course: Course) =>
    course.user_id === user?.id || copyOf(user, course) !== undefined;

  type Opener = (user: User | null, node_id: number) => boolean;
  // Filled through `opens` and read at each check, so a channel may register after the courses are
  // opened. While it is empty, `isGiven` is false.
  const openers: Opener[] = [];
  const isGiven: Opener = (user, node_id) => openers.some((opens) => opens(user, node_id));

  /** Who has joined can open every node. Others can open the free ones, and those that a channel gives them. */
  function seenNode(user: User | null, id: number) {
    const node = courseNodes.get(id) ?? gone('节点不存在');
    const course = courses.get(node.course_id) ?? gone('节点不存在');
    // This comes before the test for an open course, so learners and those with a given node still
    // get in when the course is no longer public.
    if (hasJoined(user, course) || isGiven(user, id)) return { node, course };
    if (!isOpen(course)) gone('节点不存在');
    // `freeNodes` gets the nodes of the whole course with its layout, not just the one that is
    // asked for.
    const free = freeNodes(courseNodes.where({ course_id: course.id }), course.layout);
    return free.includes(id) ? { node, course } : refuse(403, '加入课程后可学习这一节');
  }

  // Who follows a course can also open its contents, and the document that it was made from, outside of it.
  contents.opens((user, { id: content_id }) => {
    // `copy` carries `source_content_id` over, so this matches a learner's copy as well as the
    // author's course.
    if (user && courses.count({ user_id: user.id, source_content_id: content_id })) return true;
    const node_id = [...nodeItems.countBy('node_id', { content_id }).keys()];
    if (node_id.some((id) => isGiven(user, id))) return true;
    const nodes = courseNodes.where({ id: node_id });
    const offered = courses.where({ id: [...new Set(nodes.map(({ course_id }) => course_id))] });
    // One fitting course is enough. In an open course that the user has not joined, the free node
    // must itself give this content; a free node elsewhere in the course does not open it.
    return offered.some(
      (course) =>
        hasJoined(user, course) ||
        (isOpen(course) &&
          freeNodes(courseNodes.where({ course_id: course.id }), course.layout).some((id) =>
            node_id.includes(id),
          )),
    );
  });

  function listed(list: Course[], viewer: User | null, origin: string): Shown<CourseItem>[] {
    // The tables are read once for the whole list and matched up in memory below, so a longer list
    // does not mean more queries.
    const course_id = list.map(({ id }) => id);
    const owners = store.users.where({ id: list.map(({ user_id }) => user_id) });
    const originals = courses.where({ id: list.flatMap(({ forked_from_id }) => forked_from_id ?? []) });
    const authors = store.users.where({ id: originals.map(({ user_id }) => user_id) });
    const directory = { course_id, node_type: DIRECTORIES };
    const directories = courseNodes.countBy('course_id', directory);
    // Directories at the top level only. Nested ones are missing here but still count in
    // `directories`, which is taken off the number of lessons.
    const chapters = courseNodes.countBy('course_id', { ...directory, parent_id: null });
    const nodes = courseNodes.countBy('course_id', { course_id });
    const completed = courseNodes.countBy('course_id', { course_id, is_completed: true });
    // A copy tells how many learners its original has.
    const sources = [...course_id, ...originals.map(({ id }) => id)];
    // One is added to this number below: an original with 4 copies shows 5 learners, and so does
    // each copy, which looks the number up under its original's id.
    const copies = courses.countBy('forked_from_id', { forked_from_id: sources });
    const last = courseNodes.where({ id: list.flatMap(({ last_node_id }) => last_node_id ?? []) });
    // The key may be null so that a course without a last node can be looked up too, and finds no
    // title.
    const studied = new Map<number | null, string>(last.map(({ id, title }) => [id, title]));
    const held = viewer ? courses.where({ user_id: viewer.id, forked_from_id: course_id }) : [];
    return list.map((course): Shown<CourseItem> => {
      const original = originals.find(({ id }) => id === course.forked_from_id);
      // Of a copy whose original has been deleted nobody knows who wrote it.
      const author = course.forked_from_id
        ? authors.find(({ id }) => id === original?.user_id)
        : owners.find(({ id }) => id === course.user_id);
      const isOwn = course.user_id === viewer?.id;
      const copy = held.find(({ forked_from_id }) => forked_from_id === course.id);
      // Address and id of the source go only to the owner and to those who hold a copy; others get
      // null for both.
      const isSourceOpen = isOwn || Boolean(copy);
      // Whatever is not a directory counts as a lesson: 12 nodes with 3 directories give 9.
      const lessonCount = (nodes.get(course.id) ?? 0) - (directories.get(course.id) ?? 0);
      return {
        ...without(course, 'source_file', 'for_newcomers', 'last_node_id'),
        source_file_url: isSourceOpen ? addressOf(origin, course.source_file) : null,
        source_content_id: isSourceOpen ? course.source_content_id : null,
        author_user_id: author?.id ?? 0,
        author_name: author?.nickname ?? '',
        author_avatar: addressOf(origin, author?.avatar_url),
        node_count: lessonCount,
        path_structure_count: chapters.get(course.id) ?? 0,
        lesson_unit_count: lessonCount,
        learner_count: 1 + (copies.get(original?.id ?? course.id) ?? 0),
        viewer_relationship: isOwn ? 'owner' : copy ? 'joined' : 'none',
        viewer_fork_course_id: copy?.id ?? null,
        last_studied_node: isOwn
          ? { id: course.last_node_id, title: studied.get(course.last_node_id) }
          : null,
        user_progress: isOwn
          ? { total_nodes: lessonCount, completed_nodes: completed.get(course.id) ?? 0 }
          : undefined,
      };
    });
  }

  /** Removes nodes with all that is in them, but not texts that other copies of the course still use. */
  function clear(nodes: CourseNode[]) {
    const node_id = nodes.map(({ id }) => id);
    // Collected before the items are removed, since afterwards nothing tells which contents these
    // nodes gave.
    const given = nodeItems.where({ node_id }).flatMap(({ content_id }) => content_id ?? []);
    for (const table of [nodeItems, nodeTexts, bankLinks]) table.removeWhere({ node_id });
    courseNodes.removeWhere({ id: node_id });
    // Contents without a `node_id` belong to a library, and stay.
    const elsewhere = nodeItems.countBy('content_id', { content_id: given });
    contents.remove(
      store.contents.where({ id: given }).filter(({ id, node_id }) => node_id && !elsewhere.has(id)),
    );
  }

  function remove({ id: course_id, source_file }: Course) {
    // The nodes go while they can still be found by their course; their items and texts are
    // reached only through them.
    clear(courseNodes.where({ course_id }));
    courseBatches.removeWhere({ course_id });
    // The cards that were starred in it are no part of it: they show again wherever their deck can be opened.
    store.favorites.removeWhere({ course_id, item_type: 'course' });
    courses.remove(course_id);
    // A copy has the same `source_file` as its original, so other courses may still name this
    // file. The release follows once this course's own row is gone.
    if (source_file) leftovers.release(source_file);
  }

  /** A learner's own copy of the outline. It gives the same contents to read, and starts from the beginning. */
  function copy(user: User, original: Course) {
    const { id: course_id } = original;
    // What is not overridden below is taken over, `source_file` and `source_content_id` included.
    // The status `fork_copy` keeps the copy from counting as open.
    const course = courses.add({
      ...without(original, 'id', 'created_at', 'last_activity_at', 'last_node_id', 'generated_content_count'),
      status: 'fork_copy',
      is_public: false,
      for_newcomers: false,
      forked_from_id: course_id,
      user_id: user.id,
    });
    // Leads from old batch ids to new ones. A node without a batch looks up null, finds nothing
    // and stays without.
    const batches = new Map<number | null, number>();
    for (const { id, ...batch } of courseBatches.where({ course_id }))
      batches.set(id, courseBatches.add({ ...batch, course_id: course.id }).id);
    const nodes = courseNodes.where({ course_id });
    const ids = new Map<number | null, number>();
    for (const { id, ...node } of nodes) {
      const progress = {
        is_started: false,
        is_completed: false,
        completed_at: null,
        video: atRest(node.video),
      };
      const batch_id = batches.get(node.batch_id) ?? null;
      ids.set(id, courseNodes.add({ ...node, ...progress, batch_id, course_id: course.id }).id);
    }
    // A second pass, because a child may be listed before its parent. If chapter 10 and its lesson
    // 11 become 50 and 51, the first pass leaves 51 under 10, and this one moves it under 50.
    for (const { id, parent_id } of nodes)
      if (parent_id) courseNodes.change(ids.get(id) ?? 0, { parent_id: ids.get(parent_id) ?? null });
    const node_id = nodes.map(({ id }) => id);
    // Drops the old id so that the row gets one of its own. `content_id` stays, which is why
    // `clear` looks for other users of a content.
    const inNew = <Row extends { id: number; node_id: number }>({ id: _, ...row }: Row) => ({
      ...row,
      node_id: ids.get(row.node_id) ?? 0,
    });
    const progress = { progress_percent: 0, is_completed: false, score: null };
    for (const item of nodeItems.where({ node_id })) nodeItems.add({ ...inNew(item), ...progress });
    for (const text of nodeTexts.where({ node_id })) nodeTexts.add(inNew(text));
    for (const link of bankLinks.where({ node_id })) bankLinks.add(inNew(link));
    return course;
  }

  /** Joining twice answers the copy that is there. */
  const join = (user: User, original: Course) =>
    together(() => {
      if (original.user_id === user.id) refuse(400, '这已经是你的课程');
      // The lookup and the copying run in the same `together`, so the answer to whether a copy
      // exists still holds when one is made.
      return copyOf(user, original) ?? copy(user, original);
    });

  /** Something to learn in a lesson. */
  function addItem(node: CourseNode, item: Pick<NodeItem, 'title' | 'item_type'> & Partial<NodeItem>) {
    const { id: node_id } = node;
    // Without a `sort_order` the item goes last: after two items, numbered 0 and 1, it gets 2. The
    // spread lets a caller choose another place, but not another node.
    const added = nodeItems.add({ sort_order: nodeItems.count({ node_id }), ...item, node_id });
    // There is something new to do.
    courseNodes.change(node_id, { is_completed: false, completed_at: null });
    return added;
  }

  /** Gives a lesson a text to read. */
  function addText(node: CourseNode, { user_id }: Course, text: string) {
    const { id: node_id, title } = node;
    // `node_id` ties the content to its lesson, which lets `clear` delete it with the lesson. It
    // belongs to the owner of the course, whoever calls.
    const reading = { title, content_format: 'markdown', source_type: 'ai_generate', node_id, text };
    const { id: content_id } = contents.add({ user_id, folder_id: null }, reading);
    addItem(node, { content_id, title, item_type: 'text' });
  }

  function addLesson(
    course: Course,
    lesson: Pick<CourseNode, 'title' | 'sort_order'> & Partial<CourseNode>,
    text: string,
  ) {
    const node = courseNodes.add({ node_type: 'lesson', ...lesson, course_id: course.id });
    addText(node, course, text);
    return node;
  }

  return {
    seen,
    own,
    seenNode,
    opens: (opener: Opener) => openers.push(opener),
    ownNode(user: User, id: number) {
      // `seenNode` alone also lets in readers of free or given nodes; `own` then turns away those
      // who do not own the course.
      const { node, course } = seenNode(user, id);
      return { node, course: own(user, course.id) };
    },
    addItem,
    addText,
    addLesson,
    clear,

    /** A course of chapters and lessons; each lesson has its text to read. */
    add: (user: User, draft: Draft, chapters: ChapterDraft[]) =>
      together(() => {
        const course = courses.add({ ...draft, user_id: user.id });
        const { id: course_id } = course;
        for (const [sort_order, { title, lessons }] of chapters.entries()) {
          // Added before its lessons, which need its id as their parent. Their places start from 0
          // again in each chapter.
          const chapter = courseNodes.add({ course_id, sort_order, node_type: 'chapter', title });
          for (const [place, { title, pages, text }] of lessons.entries())
            addLesson(course, { parent_id: chapter.id, sort_order: place, title, pages }, text);
        }
        return course;
      }),

    join,
    /** The guide that waits for everybody who signs up. */
    giveGuide(user: User) {
      // `copy` sets `for_newcomers` to false, so this finds the guide itself and not a learner's
      // copy of it. Without a guide the answer is null.
      const guide = courses.first({ for_newcomers: true });
      return guide ? join(user, guide).id : null;
    },

    /** Only what is published can be public. */
    setVisibility(course: Course, changes: Partial<Pick<Course, 'status' | 'is_public'>>) {
      if (course.forked_from_id) refuse(403, '学习副本不能发布');
      const { status = course.status, is_public = course.is_public } = changes;
      // Only an explicit wish to go public is refused. A published, public course that just
      // changes to another status is accepted, and the next line makes it private.
      if (changes.is_public && status !== 'published') refuse(400, '请先发布课程后再公开');
      const fields = { status, is_public: is_public && status === 'published', updated_at: now() };
      return courses.change(course.id, fields) ?? course;
    },

    remove: (course: Course) => together(() => remove(course)),

    /** What everybody may join, the newest first. */
    market: (category: string | undefined, keyword = '') =>
      courses
        .where({ is_public: true, status: 'published', forked_from_id: null, category }, { newest: true })
        .filter(({ title, category, description }) =>
          isFound(keyword, { named: [title, category], told: [description] }),
        ),

    listed,
    // `listed` answers one entry for each course it is given, so the first is there for a list of
    // one.
    shown: (course: Course, viewer: User | null, origin: string) =>
      listed([course], viewer, origin)[0] as Shown<CourseItem>,
  };
}
