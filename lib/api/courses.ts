import { call, guestsGet, orElse, rows, worked } from './call';
import { list, record } from './complete';

export type Course = {
  id: number;
  title: string;
  description?: string | null;
  /** The owner: who made it, or who holds a copy. */
  user_id?: number;
  author_user_id?: number | null;
  author_name?: string | null;
  author_avatar?: string | null;
  category?: string | null;
  /** "beginner", "intermediate", "advanced", or a word of its own. */
  difficulty?: string | null;
  /** "onboarding_guide" is the newcomers' course; "flashcard_deck" and "vocabulary" aren't listed among courses. */
  course_type?: string | null;
  status?: 'draft' | 'published' | 'archived' | 'fork_copy' | null;
  is_public?: boolean;
  layout?: 'chapter' | 'timeline' | null;
  /** Everything in the outline; then its chapters alone, and its lessons alone. */
  node_count?: number;
  path_structure_count?: number;
  lesson_unit_count?: number;
  learner_count?: number;
  cover_image_url?: string | null;
  cover_url?: string | null;
  /** An emoji, and the colour behind it. */
  icon?: string | null;
  icon_bg?: string | null;
  /** The course that this is a copy of. */
  forked_from_id?: number | string | null;
  /** The viewer's copy of this course. */
  viewer_fork_course_id?: number | null;
  /** "none" for whoever hasn't joined. */
  viewer_relationship?: string | null;
  /** "pdf", or "bili_video" for a video. */
  source_type?: string | null;
  source_file_url?: string | null;
  source_file_name?: string | null;
  source_pages_images?: string[] | null;
  /** The document's page N + offset is page N of the book. */
  source_page_offset?: number | null;
  source_content_id?: number | null;
  source_id?: number | null;
  created_at?: string | null;
  updated_at?: string | null;
  last_activity_at?: string | null;
  generated_content_count?: number;
  last_studied_node?: { id?: number | null; title?: string | null } | null;
  user_progress?: { total_nodes?: number; completed_nodes?: number } | null;
};

/** How far a lesson, or one thing in it, has got. */
export type LearningStatus = 'locked' | 'unlocked' | 'not_started' | 'in_progress' | 'completed' | 'perfect';

export type NodeItem = {
  id: number;
  /** What it opens. */
  content_id?: number | null;
  title: string;
  description?: string | null;
  item_type?: string | null;
  sort_order?: number;
  is_required?: boolean;
  status?: LearningStatus | null;
  progress_percent?: number | null;
  score?: number | null;
  text_content?: string | null;
};

/** A place in a course's outline. */
export type CourseNode = {
  id: number;
  course_id: number;
  /** null or 0 at the top. */
  parent_id?: number | null;
  /** As "1.4.2": the paths of what lies inside begin with it. */
  path?: string | null;
  level?: number;
  sort_order?: number;
  /** "module", "chapter" and "section" hold lessons; the rest are some. */
  node_type?: string | null;
  title: string;
  description?: string | null;
  status?: LearningStatus | null;
  item_count?: number;
  completed_items?: number;
  text_content?: string | null;
  source_type?: string | null;
  external_url?: string | null;
  /** As JSON text, or parsed. */
  source_reference?: string | CourseNodeSourceReference | null;
  audio_fetch_status?: string | null;
  transcribe_status?: string | null;
  /** These two only come with the node alone. */
  items?: NodeItem[];
  children?: {
    id: number;
    title: string;
    description?: string | null;
    icon?: string | null;
    primary_content_id?: number | null;
    primary_item_type?: string | null;
  }[];
};
export type CourseNodeSourceReference = {
  bvid?: string;
  /** Which part of the video; the first that is there counts. */
  page?: number;
  part?: number;
  part_index?: number;
  p?: number;
  /** Pages of the book. */
  pdf_pages?: { start?: number; end?: number };
};

export type TimelineBatchPage = {
  items: {
    batch: { id: number; created_at: string; title?: string | null; note?: string | null };
    entries: CourseNode[];
  }[];
  next_cursor?: string | null;
};
/** A bank, or one chapter of it, that practises a lesson. */
export type NodeBankLink = { id: number; bank_id: number; group_id?: number | null; has_children?: boolean };

export type CourseSource = {
  source_file_url: string;
  source_file_name: string;
  title_hint?: string;
  session_id: string;
  enrich_content?: boolean;
  max_chapters?: number;
  max_nodes_per_chapter?: number;
};
type CourseFilter = {
  status?: string;
  category?: string;
  limit?: number;
  offset?: number;
  include_public?: boolean;
};
type NodeFields = { title: string; description?: string; node_type: string; parent_id?: number };

const named = { user: 'address' } as const;
const learnersOnly = (refusal: string) => ({ ...named, refusal });
const build = learnersOnly('请先登录后再生成课程');
const PAGE_TIMEOUT = 15_000;

export const courseApi = {
  listCourses: call('GET /learning/courses', named)<Course[], CourseFilter>,
  getCourse: call('GET /learning/courses/{course_id}', { ...named, timeout: PAGE_TIMEOUT })<Course>,
  getCourseBySession: call('GET /learning/courses/by-session/{session}', named)<Course>,
  updateCourse: call('PUT /learning/courses/{course_id}', learnersOnly('请先登录后再修改课程'))<
    Course,
    Partial<Course>
  >,
  setVisibility: call('POST /learning/courses/{course_id}/set-visibility', {
    ...learnersOnly('请先登录后再修改课程'),
    timeout: PAGE_TIMEOUT,
  })<Pick<Course, 'status' | 'is_public'>, { status?: 'draft' | 'published'; is_public?: boolean }>,
  createCourseViaWorkflow: call('POST /learning/course-workflow/create', build)<unknown, CourseSource>,
  createCourseViaWorkflowAsync: call('POST /learning/course-workflow/create/async', build)<
    { task_id: string },
    CourseSource
  >,
  listCategories: call('GET /learning/courses/categories')<unknown, { discover_sidebar?: 1 }>,
  /** Joining a course makes a copy for the learner; leaving it deletes the copy. */
  forkCourse: orElse(
    'forkCourse',
    null,
    call('POST /learning/courses/{course_id}/fork', learnersOnly('请先登录后再加入课程'))<{
      course?: Course;
    } | null>,
  ),
  deleteCourse: worked(
    'deleteCourse',
    call('DELETE /learning/courses/{course_id}', learnersOnly('请先登录后再删除课程')),
  ),
  getRelatedCoursesBySourceUrl: orElse(
    'getRelatedCoursesBySourceUrl',
    [],
    call('GET /learning/courses/by-source-url', named)<Course[], { source_file_url: string }>,
  ),
  generateFlashcardsForNode: call(
    'POST /learning/nodes/{node_id}/generate-flashcards',
    learnersOnly('请先登录后再生成闪卡'),
  )<unknown, object>,
  generateQuizForNode: call(
    'POST /learning/nodes/{node_id}/generate-quiz',
    learnersOnly('请先登录后再生成题目'),
  )<unknown, object>,
  generateClozeForNode: call(
    'POST /learning/nodes/{node_id}/generate-cloze',
    learnersOnly('请先登录后再生成填空'),
  )<unknown, object>,
};

/** The learner's own, unless public ones are asked for. */
export const getCourses = orElse(
  'getCourses',
  [],
  call('GET /learning/courses', { ...named, defaults: { include_public: false } })<
    Course[],
    { include_public?: boolean }
  >,
);

export const getCourseNodes = call('GET /learning/courses/{course_id}/nodes', named)<CourseNode[]>;
const lesson = record<CourseNode>({ items: list(), children: list() });
/** One lesson with all that is in it. */
export const getCourseNode = call('GET /learning/nodes/{node_id}', {
  ...named,
  answer: lesson,
  timeout: PAGE_TIMEOUT,
})<CourseNode, { source?: string }>;
export const createCourseNode = call('POST /learning/nodes', learnersOnly('请先登录后再创建节点'))<
  CourseNode,
  NodeFields & { course_id: number }
>;
/** A `parent_id` of 0 moves it to the top. */
export const updateCourseNode = call('PUT /learning/nodes/{node_id}', learnersOnly('请先登录后再修改节点'))<
  CourseNode,
  Partial<NodeFields>
>;
/** What there is to read in it. */
export const writeCourseNode = call(
  'PUT /learning/nodes/{node_id}/text',
  learnersOnly('请先登录后再修改节点'),
)<unknown, { text: string }>;
export const deleteCourseNode = worked(
  'deleteCourseNode',
  call('DELETE /learning/nodes/{node_id}', learnersOnly('请先登录后再删除节点')),
);
const timelineBatch = record<TimelineBatchPage['items'][number]>({ entries: list() });
export const getCourseTimelineBatches = call('GET /learning/courses/{course_id}/timeline-batches', {
  ...learnersOnly('请先登录后再查看课程时间线'),
  answer: rows(timelineBatch),
})<TimelineBatchPage, { limit?: number; cursor?: string }>;

export const startLearningNode = worked(
  'startLearningNode',
  guestsGet(null, call('POST /learning/nodes/{node_id}/start', named)<unknown>),
);
/** For a lesson without contents, which learners mark as done themselves. */
export const finishLearningNode = call(
  'POST /learning/nodes/{node_id}/finish',
  learnersOnly('请先登录后再学习'),
)<unknown>;
export const markNodeItemCompleted = worked(
  'markNodeItemCompleted',
  call('POST /learning/items/{item_id}/progress', {
    ...learnersOnly('请先登录后再学习'),
    inQuery: true,
    defaults: { progress_percent: 100, completed: true },
  }),
);
export const reorderNodeItems = worked(
  'reorderNodeItems',
  call('PATCH /learning/nodes/{node_id}/items/reorder', learnersOnly('请先登录后再调整顺序'))<
    unknown,
    { ordered_item_ids: number[] }
  >,
);

export const getNodeBankLinks = orElse(
  'getNodeBankLinks',
  [],
  call('GET /learning/nodes/{node_id}/bank-links')<NodeBankLink[]>,
);
export const createNodeBankLink = orElse(
  'createNodeBankLink',
  null,
  call('POST /learning/nodes/{node_id}/bank-links', learnersOnly('请先登录后再关联题库'))<
    NodeBankLink,
    { bank_id: number }
  >,
);
export const deleteNodeBankLink = worked(
  'deleteNodeBankLink',
  call('DELETE /learning/nodes/{node_id}/bank-links/{link_id}', learnersOnly('请先登录后再关联题库')),
);
