import type { NodeItem as ShownItem, CourseNode as ShownNode, TimelineBatchPage } from '@/lib/api/courses';
import { isLesson } from '@/lib/courses/outline';
import { grouped } from '@/lib/grouped';
import { inChina } from '../china-time';
import { now } from '../clock';
import type { Contents } from '../library/contents';
import { gone, refuse } from '../refusal';
import type { Store, User } from '../store';
import type { Courses } from './courses';
import { newestFirst, outlineOf, type PlacedNode } from './outline';
import type { Course, CourseNode, NodeItem } from './records';

export type Lessons = ReturnType<typeof openLessons>;

/** The outline of a course, what its nodes give to learn, and how far the learner is. */
export function openLessons(store: Store, courses: Courses, contents: Contents) {
  const { courseNodes, courseBatches, nodeItems, nodeTexts, together } = store;

  /** In the order of reading, as the viewer stands to them. */
  function outline(course: Course, viewer: User | null): ShownNode[] {
    const isOwn = course.user_id === viewer?.id;
    const nodes = outlineOf(courseNodes.where({ course_id: course.id }), course.layout, isOwn);
    const node_id = nodes.map(({ id }) => id);
    const items = nodeItems.countBy('node_id', { node_id });
    const completed = isOwn ? nodeItems.countBy('node_id', { node_id, is_completed: true }) : new Map();
    return nodes.map((node) => ({
      ...shownNode(node, course),
      item_count: items.get(node.id) ?? 0,
      completed_items: completed.get(node.id) ?? 0,
    }));
  }

  function shownNode(placed: PlacedNode, { source_file, source_page_offset: offset }: Course) {
    const {
      pages,
      video,
      is_started: _,
      is_completed: __,
      completed_at: ___,
      batch_id: ____,
      ...node
    } = placed;
    const pdf_pages = source_file?.endsWith('.pdf') &&
      pages && { start: pages.start - offset, end: pages.end - offset };
    return {
      ...node,
      source_reference: video ? { bvid: video.bvid, page: video.page } : pdf_pages ? { pdf_pages } : null,
      audio_fetch_status: video?.sound,
      transcribe_status: video?.words,
    };
  }

  const shownItem = ({ is_completed, ...item }: NodeItem, isOwn: boolean): ShownItem => ({
    ...item,
    is_required: true,
    progress_percent: isOwn ? item.progress_percent : 0,
    status: !isOwn
      ? 'not_started'
      : is_completed
        ? 'completed'
        : item.progress_percent
          ? 'in_progress'
          : 'not_started',
  });

  const itemsOf = (node_id: number) => nodeItems.where({ node_id }, { by: 'sort_order' });

  /** What a node gives to read first. */
  const readingOf = ({ id }: CourseNode) =>
    store.contents.get(itemsOf(id).find(({ item_type }) => item_type === 'text')?.content_id ?? 0);

  /** What the node says itself, else what it gives to read. */
  function textOf(node: CourseNode) {
    const own = nodeTexts.first({ node_id: node.id })?.text;
    const reading = own === undefined && readingOf(node);
    return own ?? ((reading && contents.textOf(reading)) || '');
  }

  const branchOf = (nodes: CourseNode[], root: CourseNode): CourseNode[] => [
    root,
    ...nodes.filter(({ parent_id }) => parent_id === root.id).flatMap((child) => branchOf(nodes, child)),
  ];

  /** A place at the end of what lies inside `parent_id`. */
  function placeIn(course_id: number, parent_id: number | null) {
    if (parent_id && courseNodes.get(parent_id)?.course_id !== course_id) gone('上级目录不存在');
    const [last] = courseNodes.where({ course_id, parent_id }, { by: 'sort_order', newest: true, limit: 1 });
    return { parent_id, sort_order: (last?.sort_order ?? -1) + 1 };
  }

  /** What is added on one day is one update of the course. */
  function todaysBatch(course_id: number) {
    const [newest] = courseBatches.where({ course_id }, { newest: true, limit: 1 });
    const isToday = newest && inChina(newest.created_at).day === inChina(now()).day;
    return isToday ? newest.id : courseBatches.add({ course_id }).id;
  }

  /** Its learner goes on where they were last: what arrives late leads nobody back, nor a look at what is learnt. */
  function touch({ id, course_id, is_completed }: CourseNode, last_activity_at: string) {
    const before = store.courses.get(course_id)?.last_activity_at ?? '';
    const last_node_id = is_completed ? undefined : id;
    if (before <= last_activity_at) store.courses.change(course_id, { last_activity_at, last_node_id });
  }
  /** Changes the outline, and notes when. */
  const update = <Result>({ course_id }: Pick<CourseNode, 'course_id'>, change: () => Result) =>
    together(() => {
      store.courses.change(course_id, { updated_at: now() });
      return change();
    });

  /**
   * A lesson is learnt once all its contents are done; one without contents, once its learner says so. Chapters never
   * are.
   */
  function isLearnt({ id: node_id, node_type, is_completed }: CourseNode) {
    if (!isLesson({ node_type })) return false;
    return nodeItems.first({ node_id }) ? !nodeItems.first({ node_id, is_completed: false }) : is_completed;
  }

  function noteStudied(node: CourseNode, is_completed: boolean, at = now()) {
    const completed_at = is_completed ? (node.completed_at ?? at) : null;
    courseNodes.change(node.id, { is_started: true, is_completed, completed_at });
    touch(node, at);
  }

  /** Notes how far the learner is with an item; what was done stays done. */
  function study(item: NodeItem, { percent = 0, isDone = false, score = null as number | null, at = now() }) {
    nodeItems.change(item.id, {
      progress_percent: isDone ? 100 : Math.max(item.progress_percent, percent),
      is_completed: item.is_completed || isDone,
      score: score ?? item.score,
    });
    const node = courseNodes.get(item.node_id);
    if (node) noteStudied(node, isLearnt(node), at);
  }

  /** What somebody went through as a whole before it was among their lessons, as a visitor of the course does. */
  function practisedBefore({ id: user_id }: User, { id: node_id }: CourseNode) {
    const left = nodeItems.where({ node_id, is_completed: false });
    const content_id = left.flatMap((item) => item.content_id ?? []);
    const whole = { user_id, is_completed: true };
    const cards = store.flashcards.countBy('content_id', { content_id });
    const studied = store.studySessions
      .where({ ...whole, content_id })
      .filter((session) => session.total_count >= (cards.get(session.content_id ?? 0) ?? 0));
    const quizzes = store.banks.where({ content_id });
    const bank_id = quizzes.map(({ id }) => id);
    const rounds = store.rounds.countBy('bank_id', {
      ...whole,
      bank_id,
      practice_mode: 'chapter',
      group_id: null,
    });
    const done = [...studied, ...quizzes.filter(({ id }) => rounds.has(id))].map((one) => one.content_id);
    return left.filter((item) => item.content_id && done.includes(item.content_id));
  }

  return {
    outline,
    textOf,

    whole(node: CourseNode, course: Course, viewer: User | null): ShownNode {
      const isOwn = course.user_id === viewer?.id;
      const nodes = outline(course, viewer);
      const inside = nodes.filter(({ parent_id }) => parent_id === node.id);
      const first = (id: number) => itemsOf(id).find(({ content_id }) => content_id);
      const shown = nodes.find(({ id }) => id === node.id) ?? gone('节点不存在');
      return {
        ...shown,
        // Whoever reads it has it open.
        status: shown.status === 'locked' ? 'unlocked' : shown.status,
        text_content: textOf(node),
        items: itemsOf(node.id).map((item) => shownItem(item, isOwn)),
        children: inside.map(({ id, title, description }) => ({
          id,
          title,
          description,
          primary_content_id: first(id)?.content_id,
          primary_item_type: first(id)?.item_type,
        })),
      };
    },

    /** The updates of a course, the newest first; `cursor` is the last one seen. */
    timeline(
      course: Course,
      viewer: User | null,
      cursor: string | undefined,
      limit: number,
    ): TimelineBatchPage {
      const { id: course_id } = course;
      const shown = new Map(outline(course, viewer).map((node) => [node.id, node]));
      const batches = courseBatches.where({ course_id }, { newest: true });
      const known = new Set(batches.map(({ id }) => id));
      const lessons = newestFirst(outlineOf(courseNodes.where({ course_id }), 'timeline'));
      const entries = grouped(lessons, ({ batch_id }) => (batch_id && known.has(batch_id) ? batch_id : 0));
      const { created_at } = entries.get(0)?.[0] ?? course;
      const all = [...batches, { id: 0, created_at, title: '', note: '' }]
        .map((batch) => ({ batch, nodes: entries.get(batch.id) ?? [] }))
        .filter(({ batch, nodes }) => nodes.length || batch.note);
      const from = cursor === undefined ? 0 : all.findIndex(({ batch }) => batch.id < Number(cursor));
      const page = from < 0 ? [] : all.slice(from, from + limit);
      const last = page.at(-1);
      return {
        items: page.map(({ batch: { id, created_at, title, note }, nodes }) => ({
          batch: { id, created_at, title, note },
          entries: nodes.flatMap((node) => shown.get(node.id) ?? []),
        })),
        next_cursor: last && last !== all.at(-1) ? String(last.batch.id) : null,
      };
    },

    add: (
      { id: course_id }: Course,
      parent_id: number | null,
      fields: Pick<CourseNode, 'title' | 'node_type' | 'description'>,
    ) =>
      update({ course_id }, () => {
        const batch_id = todaysBatch(course_id);
        return courseNodes.add({ ...fields, ...placeIn(course_id, parent_id), batch_id, course_id });
      }),
    /** `parent_id` moves the whole branch, to the end of what lies there. */
    change(node: CourseNode, { parent_id, ...fields }: Partial<CourseNode>) {
      const { id, course_id } = node;
      const is_completed = isLearnt({ ...node, node_type: fields.node_type ?? node.node_type });
      const isMove = parent_id !== undefined && parent_id !== node.parent_id;
      const branch = isMove ? branchOf(courseNodes.where({ course_id }), node) : [];
      if (branch.some((inside) => inside.id === parent_id)) refuse(400, '不能移动到自己的子目录');
      const place = isMove && placeIn(course_id, parent_id);
      return update(node, () => courseNodes.change(id, { ...fields, ...place, is_completed })) ?? node;
    },
    /** What there is to read in it, which only its author changes. */
    write: (user: User, node: CourseNode, course: Course, text: string) =>
      update(node, () => {
        const reading = readingOf(node);
        if (reading) contents.change(contents.own(user, reading.id), { text });
        else courses.addText(node, course, text);
      }),
    remove: (node: CourseNode) =>
      update(node, () => courses.clear(branchOf(courseNodes.where({ course_id: node.course_id }), node))),

    reorder(node: CourseNode, ordered: number[]) {
      const items = itemsOf(node.id).map(({ id }) => id);
      if (new Set(ordered).size !== items.length || !items.every((id) => ordered.includes(id)))
        refuse(400, '学习内容已有变化，请刷新后再试');
      together(() => {
        for (const [sort_order, id] of ordered.entries()) nodeItems.change(id, { sort_order });
      });
    },

    start: (node: CourseNode, { user_id }: Course, user: User) =>
      together(() => {
        if (user_id !== user.id) return;
        if (!node.is_completed) noteStudied(node, false);
        for (const item of practisedBefore(user, node)) study(item, { isDone: true });
      }),
    /** Marks a lesson as done that has no contents here, such as a video on another site. */
    finish(node: CourseNode) {
      if (!isLesson(node) || nodeItems.first({ node_id: node.id })) refuse(409, '请先完成这一节的学习内容');
      if (!node.is_completed) noteStudied(node, true);
    },

    study: (user: User, item_id: number, progress: Parameters<typeof study>[1]) =>
      together(() => {
        const item = nodeItems.get(item_id) ?? gone('学习内容不存在或已删除');
        // Progress is kept only in the learner's own copy of a course.
        if (courses.seenNode(user, item.node_id).course.user_id === user.id) study(item, progress);
      }),
    /** The same in each of the learner's courses that gives this content, from wherever they opened it. */
    studyContent({ id: user_id }: User, content_id: number, progress: Parameters<typeof study>[1]) {
      const own = store.courses.countBy('id', { user_id });
      const nodes = courseNodes.countBy('id', { course_id: [...own.keys()] });
      for (const item of nodeItems.where({ content_id, node_id: [...nodes.keys()] })) study(item, progress);
    },
  };
}
