import type { GenerateTask } from '@/lib/api/generation';
import type { ContentItem } from '@/lib/api/library';
import { parseBackendTime } from '@/lib/time';

const MOST_TASKS = 20;

/** The last things that were made, the newest first: also mind maps that no task is known for. */
export function buildGenerationRecords(tasks: GenerateTask[], recentFiles: ContentItem[]): GenerateTask[] {
  const latest = tasks.slice(0, MOST_TASKS);
  const known = new Set(latest.map(({ content_id }) => content_id));
  const mindmaps = recentFiles
    .filter(({ id, content_format }) => content_format?.toLowerCase() === 'mindmap' && !known.has(id))
    .map(({ id, title, created_at }) => ({
      task_id: `recent-mindmap-${id}`,
      task_type: 'mindmap',
      status: 'completed' as const,
      title: title || '思维导图',
      content_id: id,
      created_at: parseBackendTime(created_at).getTime() / 1000 || 0,
    }));
  return [...latest, ...mindmaps].sort((one, other) => (other.created_at ?? 0) - (one.created_at ?? 0));
}
