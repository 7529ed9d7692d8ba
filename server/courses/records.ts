import { now } from '../clock';
import type { Records, Stored } from '../records';

export type Course = Stored & {
  user_id: number;
  title: string;
  description: string;
  category: string;
  difficulty: string;
  course_type: string;
  status: 'draft' | 'published';
  is_public: boolean;
  layout: 'chapter' | 'timeline';
  icon: string;
  /** Path of the document that it was made from. */
  source_file: string | null;
  source_file_name: string | null;
  source_type: string;
  source_content_id: number | null;
  forked_from_id: number | null;
  created_at: string;
  updated_at: string;
};

export type CourseNode = Stored & {
  course_id: number;
  parent_id: number | null;
  sort_order: number;
  node_type: string;
  title: string;
  description: string;
  /** Once all its items are. */
  is_completed: boolean;
  /** Pages of the source document, from 1. */
  pages: { start: number; end: number } | null;
};

export type NodeItem = Stored & {
  node_id: number;
  content_id: number | null;
  title: string;
  item_type: string;
  sort_order: number;
  progress_percent: number;
  is_completed: boolean;
};

export const courseCollections = ({ collection }: Records) => ({
  courses: collection<Course>('courses', 'user_id', 'source_file').with({
    description: '',
    category: '',
    difficulty: 'beginner',
    course_type: 'standard',
    status: 'published',
    is_public: false,
    layout: 'chapter',
    icon: '📘',
    source_file: null,
    source_file_name: null,
    source_type: 'manual',
    source_content_id: null,
    forked_from_id: null,
    created_at: now,
    updated_at: now,
  }),
  courseNodes: collection<CourseNode>('course_nodes', 'course_id').with({
    parent_id: null,
    description: '',
    is_completed: false,
    pages: null,
  }),
  nodeItems: collection<NodeItem>('node_items', 'node_id').with({
    content_id: null,
    sort_order: 0,
    progress_percent: 0,
    is_completed: false,
  }),
});
