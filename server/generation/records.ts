import type { Records, Stored } from '../records';

export type TaskStatus = 'pending' | 'running' | 'completed' | 'failed' | 'cancelled';

export type Task = Stored & {
  user_id: number;
  task_id: string;
  task_type: string;
  status: TaskStatus;
  title: string;
  progress_text: string;
  item_count: number;
  /** What came of it: a content, or the course of a task of that type. */
  content_id: number | null;
  /** The step of a lesson that it became. */
  node_item_id: number | null;
  error: string | null;
  /** What the learner should know of the result, as how much of a file was left out. */
  remark: string;
  notification_id: number | null;
  /** What it was started with, and what a course tells of its making. */
  params: Record<string, unknown>;
  /** Unix seconds, like all times of a task. */
  created_at: number;
  completed_at: number | null;
};

export const generationCollections = ({ collection }: Records) => ({
  tasks: collection<Task>('generate_tasks', 'user_id', 'task_id', 'status').with({
    status: 'pending',
    progress_text: '排队中...',
    item_count: 0,
    content_id: null,
    node_item_id: null,
    error: null,
    remark: '',
    notification_id: null,
    created_at: () => Math.floor(Date.now() / 1000),
    completed_at: null,
  }),
});
