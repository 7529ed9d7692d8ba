/*
 * Covers whole courses, the nodes of their outlines, and the links from nodes to question banks.
 * One function registers each of these groups, and all three work on the same context. Single
 * courses and nodes are read through courses.seen and seenNode, while edits go through courses.own
 * and ownNode, so rights are settled before lessons or the store changes anything. Some requests
 * also work without an account, and their handlers have to cope with a missing user.
 */
import type { Course, CourseNode, NodeBankLink, TimelineBatchPage } from '@/lib/api/courses';
import { NODE_TYPES, type NodeType } from '@/lib/courses/node-types';
import { firstCharacters } from '@/lib/text';
import { now } from '../clock';
import type { Context } from '../context';
import type { BankLink } from '../courses/records';
import { pathOf } from '../files';
import { gone, refuse } from '../refusal';
import type { Sent } from '../sent';

const TYPES = Object.keys(NODE_TYPES) as NodeType[];

export function courseRoutes(context: Context) {
  wholeCourses(context);
  nodes(context);
  bankLinks(context);
}

function wholeCourses({ route, store, contents, courses, lessons }: Context) {
  route.open('GET /learning/courses')<Course[]>(({ user, query, origin }) => {
    const { limit, offset } = query.slice();
    const category = query.text('category');
    // Only an explicit false asks for the user's own courses; without the flag, the public ones
    // are listed.
    if (query.flag('include_public') !== false) {
      const market = courses.market(category === '未分类' ? '' : category, query.text('search'));
      return courses.listed(market.slice(offset, offset + limit), user, origin);
    }
    // A visitor without an account has no courses, which is answered with an empty list, not a
    // refusal.
    if (!user) return [];
    const own = store.courses.where({ user_id: user.id, category }, { newest: true });
    // A course that nobody has worked on yet is placed by the time of its creation.
    const touched = (course: (typeof own)[0]) => course.last_activity_at ?? course.created_at;
    // The store sorts by one field, but this order mixes two, so all own courses are sorted here
    // and the page is cut afterwards. A course made in January and last used in June comes before
    // an untouched one from March.
    own.sort((a, b) => touched(b).localeCompare(touched(a)));
    return courses.listed(own.slice(offset, offset + limit), user, origin);
  });
  route.open('GET /learning/courses/by-source-url')<Course[]>(({ user, query, origin }) => {
    const source_file = pathOf(query.typed('source_file_url') ?? '');
    // An address that yields no path can't match a course, so it gives an empty list as well.
    if (!user || !source_file) return [];
    const found = store.courses.where({ user_id: user.id, source_file }, { newest: true });
    return courses.listed(found, user, origin);
  });
  route.open('GET /learning/courses/{id}')<Course>(async ({ user, params, origin }) => {
    const course = courses.seen(user, params.id);
    const shown = courses.shown(course, user, origin);
    const { source_content_id, source_file_url } = shown;
    return {
      ...shown,
      // It may have been deleted since, while its file stays with the course.
      source_content_id: user && contents.isOpen(user, source_content_id ?? null) ? source_content_id : null,
      source_pages_images: source_file_url ? await contents.picturesOf(course.source_file, origin) : [],
    };
  });
  route('PUT /learning/courses/{id}')<Course>(({ user, params, body, origin }) => {
    const course = courses.own(user, params.id);
    const title = body.text('title');
    if (title === '') refuse(400, '课程标题不能为空');
    // Fields that weren't sent go in as undefined, but updated_at is set in any case, even if the
    // request changes nothing else.
    const changed = store.courses.change(course.id, {
      title,
      description: body.text('description'),
      category: body.text('category'),
      layout: body.choice('layout', ['chapter', 'timeline']),
      source_page_offset: body.count('source_page_offset', 10_000),
      updated_at: now(),
    });
    return courses.shown(changed ?? course, user, origin);
  });
  route('DELETE /learning/courses/{id}')(({ user, params }) => {
    courses.remove(courses.own(user, params.id));
    return { success: true };
  });
  route('POST /learning/courses/{id}/set-visibility')<Pick<Course, 'status' | 'is_public'>>(
    ({ user, params, body }) => {
      const changes = {
        status: body.choice('status', ['draft', 'published']),
        is_public: body.flag('is_public'),
      };
      // The answer is built from what setVisibility returns, not from the request, so it also
      // holds the value of a field that wasn't sent.
      const { is_public, ...course } = courses.setVisibility(courses.own(user, params.id), changes);
      return { status: course.status, is_public };
    },
  );
  route('POST /learning/courses/{id}/fork')<{ course: Course }>(({ user, params, origin }) => {
    // Seeing the course is enough here; it needn't be the user's own. What is shown afterwards is
    // the result of join, not the course that was asked for.
    const copy = courses.join(user, courses.seen(user, params.id));
    return { course: courses.shown(copy, user, origin) };
  });
  route.open('GET /learning/courses/{id}/nodes')<CourseNode[]>(({ user, params }) =>
    lessons.outline(courses.seen(user, params.id), user),
  );
  // Pages follow the cursor, so only the limit is taken from the slice.
  route.open('GET /learning/courses/{id}/timeline-batches')<TimelineBatchPage>(({ user, params, query }) =>
    lessons.timeline(courses.seen(user, params.id), user, query.text('cursor'), query.slice(20).limit),
  );
}

function nodes({ route, courses, lessons }: Context) {
  // Shared by adding and editing. A missing field stays undefined through the &&, so an edit can
  // leave it out. Long texts are shortened, not refused: a title of 130 characters keeps its first
  // 100.
  const fieldsOf = (body: Sent) => {
    const title = body.text('title');
    if (title === '') refuse(400, '标题不能为空');
    const description = body.text('description');
    return {
      title: title && firstCharacters(title, 100),
      description: description && firstCharacters(description, 500),
      node_type: body.choice('node_type', TYPES),
    };
  };

  route.open('GET /learning/nodes/{node_id}')<CourseNode>(({ user, params }) => {
    const { node, course } = courses.seenNode(user, params.node_id);
    return lessons.whole(node, course, user);
  });
  route('POST /learning/nodes')<CourseNode>(({ user, body }) => {
    // A missing course_id is answered just like a course that doesn't exist.
    const course = courses.own(user, body.id('course_id') ?? gone('课程不存在'));
    // Defaults replace only undefined. An empty title has already been refused in fieldsOf, so
    // this refusal is for a title that wasn't sent at all.
    const { title = refuse(400, '标题不能为空'), description = '', node_type = 'lesson' } = fieldsOf(body);
    const node = lessons.add(course, body.id('parent_id') ?? null, { title, description, node_type });
    return lessons.whole(node, course, user);
  });
  route('PUT /learning/nodes/{node_id}')<CourseNode>(({ user, params, body }) => {
    const { node, course } = courses.ownNode(user, params.node_id);
    // The parent may be null as well as missing, which lets an edit tell a node without a parent
    // from one whose parent isn't mentioned.
    const changed = lessons.change(node, { ...fieldsOf(body), parent_id: body.numberOrNone('parent_id') });
    return lessons.whole(changed, course, user);
  });
  route('PUT /learning/nodes/{node_id}/text')(({ user, params, body }) => {
    const { node, course } = courses.ownNode(user, params.node_id);
    const text = body.typed('text') ?? '';
    // Trimming serves only to detect a text of nothing but spaces, which is refused before write
    // is called. Otherwise the text is stored with its spaces and line breaks as typed.
    lessons.write(user, node, course, text.trim() ? text : refuse(400, '请先写下内容'));
    return { success: true };
  });
  route('DELETE /learning/nodes/{node_id}')(({ user, params }) => {
    lessons.remove(courses.ownNode(user, params.node_id).node);
    return { success: true };
  });
  route('PATCH /learning/nodes/{node_id}/items/reorder')(({ user, params, body }) => {
    lessons.reorder(courses.ownNode(user, params.node_id).node, body.ids('ordered_item_ids'));
    return { success: true };
  });
  route('POST /learning/nodes/{node_id}/start')(({ user, params }) => {
    // Somebody who can merely see the course may start a node, because starting belongs to the
    // learner and doesn't edit the outline.
    const { node, course } = courses.seenNode(user, params.node_id);
    lessons.start(node, course, user);
    return { success: true };
  });
  route('POST /learning/nodes/{node_id}/finish')(({ user, params }) => {
    // Unlike starting, this requires the node to be the user's own.
    lessons.finish(courses.ownNode(user, params.node_id).node);
    return { success: true };
  });
  route('POST /learning/items/{item_id}/progress')(({ user, params, query }) => {
    // Progress comes in the query, not in the body. A missing value counts as 0, and 130 is stored
    // as 100.
    const percent = Math.min(query.amount('progress_percent') ?? 0, 100);
    lessons.study(user, params.item_id, { percent, isDone: query.flag('completed') });
    return { success: true };
  });
}

function bankLinks({ route, store, courses, banks }: Context) {
  // Whether a group has children is worked out for each answer, not kept with the link. A null
  // group_id gives false without asking the store.
  const shown = ({ id, bank_id, group_id }: BankLink): NodeBankLink => ({
    id,
    bank_id,
    group_id,
    has_children: group_id !== null && store.bankGroups.count({ parent_id: group_id }) > 0,
  });
  route.open('GET /learning/nodes/{node_id}/bank-links')<NodeBankLink[]>(({ user, params }) => {
    const { node } = courses.seenNode(user, params.node_id);
    return store.bankLinks.where({ node_id: node.id }).map(shown);
  });
  route('POST /learning/nodes/{node_id}/bank-links')<NodeBankLink>(({ user, params, body }) => {
    const { node } = courses.ownNode(user, params.node_id);
    // The node must be the user's own, but the bank need only be one that the user can see.
    const bank = banks.seen(user, body.id('bank_id') ?? gone('题库不存在或已删除'));
    const link = { node_id: node.id, bank_id: bank.id };
    // Sending the request twice gives back the same link. The look-up ignores group_id, so an
    // existing link to a group of this bank is found as well.
    return shown(store.bankLinks.first(link) ?? store.bankLinks.add(link));
  });
}
