import type { GenerateTask } from '@/lib/api/generation';
import type { Openable } from '@/lib/library/viewer';
import type { IconName } from '@/lib/theme/icon-name';

export type TaskType = {
  /** In lists of tasks. */
  label: string;
  /** In the titles and notices of tasks, where that is another word. */
  noun?: string;
  /** What a task says of itself until the server does. */
  progress?: string;
  /** The result by its size: "10 道练习题". */
  counted?: (count: number) => string;
  /** The button that starts it. */
  button?: { label: string; glyph: IconName; color: string; background: string; border: string };
};

/** Whatever can be made from a document, a lesson or a question. */
export const TASK_TYPES = {
  course: {
    label: 'AI 伴学课',
    progress: '正在识别文档结构...',
    counted: (count) => `课程（共 ${count} 个节点）`,
    button: {
      label: '生成课程',
      glyph: 'school-outline',
      color: '#0EA5E9',
      background: '#ECFEFF',
      border: '#A5F3FC',
    },
  },
  study_outline: {
    label: '知识大纲',
    button: {
      label: '知识大纲',
      glyph: 'document-text-outline',
      color: '#2563EB',
      background: '#EFF6FF',
      border: '#BFDBFE',
    },
  },
  section_summary: {
    label: '本节概要',
    button: {
      label: '本节概要',
      glyph: 'list-outline',
      color: '#6366f1',
      background: '#EEF2FF',
      border: '#C7D2FE',
    },
  },
  question_study: {
    label: '核心问题引导',
    counted: (count) => ` ${count} 个核心问题`,
    button: {
      label: '核心问题引导',
      glyph: 'help-buoy-outline',
      color: '#16A34A',
      background: '#F0FDF4',
      border: '#BBF7D0',
    },
  },
  mindmap: {
    label: '思维导图',
    button: {
      label: '思维导图',
      glyph: 'git-network-outline',
      color: '#0891b2',
      background: '#ECFEFF',
      border: '#A5F3FC',
    },
  },
  slides: {
    label: 'PPT 幻灯片',
    noun: '幻灯片',
    counted: (count) => ` ${count} 张幻灯片`,
    button: {
      label: 'PPT',
      glyph: 'easel-outline',
      color: '#7C3AED',
      background: '#F5F3FF',
      border: '#DDD6FE',
    },
  },
  flashcard: {
    label: '记忆卡',
    counted: (count) => ` ${count} 张记忆卡`,
    button: {
      label: '记忆卡',
      glyph: 'albums-outline',
      color: '#8b5cf6',
      background: '#F5F3FF',
      border: '#DDD6FE',
    },
  },
  quiz: {
    label: '练习题',
    noun: '习题',
    counted: (count) => ` ${count} 道练习题`,
    button: {
      label: '习题',
      glyph: 'help-circle-outline',
      color: '#D97706',
      background: '#FFFBEB',
      border: '#FDE68A',
    },
  },
  cloze: {
    label: '挖空练习',
    noun: '填空',
    counted: (count) => ` ${count} 个挖空练习`,
    button: {
      label: '填空',
      glyph: 'create-outline',
      color: '#2563EB',
      background: '#EFF6FF',
      border: '#BFDBFE',
    },
  },
  slides_video: { label: '幻灯片视频', progress: '正在合成视频...' },
  knowledge_image: { label: '知识图解', progress: '正在调用 AI 生成知识图解...' },
  qa_explain: { label: '答疑笔记', progress: '正在生成答疑讲解...' },
  bili_audio_fetch: { label: '音频转写', noun: '文字稿', progress: '正在抓取音频与转写...' },
  podcast_audio_fetch: { label: '音频转写', noun: '文字稿', progress: '正在抓取音频与转写...' },
} satisfies Record<string, TaskType>;

const types = new Map<string, TaskType>(Object.entries(TASK_TYPES));

/** A type that the table doesn't know is called by its own name. */
export const taskTypeOf = (key: string): TaskType => types.get(key) ?? { label: key, noun: '内容' };

export const nounOf = ({ label, noun = label }: TaskType) => noun;
export const progressOf = (type: TaskType) => type.progress ?? `正在生成${nounOf(type)}...`;

/** What a finished task tells after its title. */
export const resultOf = (type: TaskType, count: number) =>
  `已生成${type.counted && count > 0 ? type.counted(count) : nounOf(type)}`;

/** What came of a task, as something to open; null where there is nothing to see. */
export const madeBy = ({
  status,
  task_type,
  content_id,
  is_deleted,
  title,
}: GenerateTask): Openable | null =>
  status === 'completed' && content_id && !is_deleted && types.has(task_type)
    ? { id: content_id, content_format: task_type, title }
    : null;

type TaskStatus = { label: string; glyph: IconName; color: string; background: string };

const STATUSES: Record<GenerateTask['status'], TaskStatus> = {
  pending: { label: '等待中', glyph: 'time-outline', color: '#D97706', background: '#FEF3C7' },
  running: { label: '生成中', glyph: 'sync-outline', color: '#3B82F6', background: '#DBEAFE' },
  completed: {
    label: '已完成',
    glyph: 'checkmark-circle-outline',
    color: '#10B981',
    background: '#D1FAE5',
  },
  failed: { label: '失败', glyph: 'close-circle-outline', color: '#EF4444', background: '#FEE2E2' },
  cancelled: { label: '已取消', glyph: 'ban-outline', color: '#9CA3AF', background: '#F3F4F6' },
};

const DELETED: TaskStatus = {
  label: '已删除',
  glyph: 'trash-outline',
  color: '#9CA3AF',
  background: '#F3F4F6',
};

export const statusOf = ({ status, is_deleted }: GenerateTask): TaskStatus =>
  is_deleted ? DELETED : (STATUSES[status] ?? STATUSES.pending);
