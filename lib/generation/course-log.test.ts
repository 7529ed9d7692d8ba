import { expect, test } from 'vitest';
import type { GenerateTask } from '@/lib/api/generation';
import { courseProgress, getCourseTaskLogSections, type LogRow } from './course-log';

const task = (params: object | null, more: Partial<GenerateTask> = {}): GenerateTask => ({
  task_id: 'a',
  task_type: 'course',
  status: 'running',
  title: '细胞',
  ...more,
  params: params as GenerateTask['params'],
});
const valuesOf = (rows: LogRow[]) => Object.fromEntries(rows.map(({ label, value }) => [label, value]));

test('a task that keeps nothing still tells what it was started with', () => {
  const log = getCourseTaskLogSections(task(null, { progress_text: '排队中' }));
  expect(log.input).toHaveLength(9);
  expect(valuesOf(log.input)).toMatchObject({ 文件: '-', 标题提示: '细胞', 难度: 'beginner', 模型: '默认' });
  expect(valuesOf(log.process)).toEqual({ 当前阶段: '排队中', 已充实节点: '-/-' });
  expect([log.output, log.diagnosis]).toEqual([[], []]);
  expect(courseProgress(task(null))).toBeNull();
});

test('the making is told in the learner’s words, and what looks wrong is named', () => {
  const made = task(
    {
      title_hint: '',
      max_chapters: 8,
      provider: 'a',
      model: 'b',
      debug_info: {
        current_step: 'save_course',
        current_detail: '第 3 步',
        current_progress: 150,
        steps_completed: ['extract_text', 'build_draft', 'other'],
        input: { title_hint: '别的', enrich_content: false },
        runtime: { source_text_length: 2560 },
        draft: {
          outline_source: 'text_fallback',
          outline_entries: 8,
          draft_node_count: 12,
          outline_preview: [1, 2, 3, 4, 5, 6, 7],
        },
        enrich: { enabled: false },
        output: { saved_node_count: 10, elapsed_ms: 12_345 },
      },
    },
    { status: 'completed', content_id: 7, error: '慢' },
  );
  const { input, process, output, diagnosis } = getCourseTaskLogSections(made);
  expect(valuesOf(input)).toMatchObject({ 标题提示: '-', 内容充实: '否', 模型: 'a / b' });
  expect(valuesOf(process)).toMatchObject({
    当前阶段: '保存课程',
    进度: '150%',
    已完成步骤: '提取文档文本 → 识别目录并构建草稿 → other',
    文本长度: '2.5 KB',
    目录来源: '文本兜底',
    已充实节点: '未启用',
    目录预览: '1 / 2 / 3 / 4 / 5 …+2',
  });
  expect(valuesOf(output)).toEqual({ 课程ID: '7', 落库节点数: '10', 耗时: '12.3s' });
  expect(diagnosis).toEqual([
    '错误: 慢',
    '目录条目数已触达 max_chapters 上限 (8)，可能被截断。',
    '草稿节点数(12)与落库节点数(10)不一致，可能在保存时被过滤。',
    '内容充实已关闭，节点仅含原始文本摘录。',
    '目录使用了兜底策略（均分），未识别到明确的章节结构。',
  ]);
});
