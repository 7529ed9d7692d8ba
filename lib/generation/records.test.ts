import { expect, test } from 'vitest';
import type { GenerateTask } from '@/lib/api/generation';
import { buildGenerationRecords } from './records';

test('a mind map is listed once, with its task or by itself, among the newest things', () => {
  const task = (content_id: number, created_at: number): GenerateTask => ({
    task_id: `task ${content_id}`,
    task_type: 'mindmap',
    status: 'completed',
    content_id,
    created_at,
  });
  const file = (id: number, content_format: string, created_at: string) => ({
    id,
    content_format,
    created_at,
  });
  const files = [
    file(1, 'mindmap', '1970-01-01T00:05:00Z'),
    file(2, 'MindMap', '1970-01-01T00:02:30Z'),
    file(3, 'quiz', '1970-01-01T00:04:00Z'),
  ];
  const records = buildGenerationRecords([task(1, 200), task(4, 100)], files);
  expect(records.map(({ content_id, title }) => [content_id, title])).toEqual([
    [1, undefined],
    [2, '思维导图'],
    [4, undefined],
  ]);
});
