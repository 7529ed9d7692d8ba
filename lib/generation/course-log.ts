import type { GenerateTask } from '@/lib/api/generation';

/** What a course task keeps of its making. Every level may be missing. */
type Noted = Record<string, unknown>;
export type LogRow = { label: string; value: string };

const STEPS: Record<string, string> = {
  extract_text: '提取文档文本',
  build_draft: '识别目录并构建草稿',
  enrich_content: '充实节点内容',
  save_course: '保存课程',
  done: '完成',
};
const OUTLINE_SOURCES: Record<string, string> = {
  llm_catalog: 'LLM 目录识别',
  pdf_catalog: 'PDF 目录页正则',
  pdf_heading: 'PDF 正文标题',
  pdf_fallback: 'PDF 均分兜底',
  text_heading: '文本标题识别',
  text_fallback: '文本兜底',
  provided_outline: '外部传入目录',
  unknown: '未知',
};
const PREVIEWED = 5;

const recordOf = (value: unknown) => (value && typeof value === 'object' ? value : {}) as Noted;
const isNumber = (value: unknown): value is number => typeof value === 'number';
const labelIn = (labels: Record<string, string>, key: string) => labels[key] ?? key;

const text = (value: unknown, otherwise = '-') => {
  if (value === undefined || value === null || value === '') return otherwise;
  return value === true ? '是' : value === false ? '否' : String(value);
};
const count = (value: unknown) => (Number.isFinite(value) ? String(value) : '-');
const steps = (value: unknown) =>
  Array.isArray(value) && value.length ? value.map((key) => labelIn(STEPS, String(key))).join(' → ') : '-';
const textLength = (value: unknown) => {
  if (!isNumber(value) || !Number.isFinite(value)) return '-';
  return value < 1024 ? `${value} 字` : `${(value / 1024).toFixed(1)} KB`;
};
const elapsed = (value: unknown) => (isNumber(value) ? `${Math.round(value / 100) / 10}s` : '-');
const preview = (value: unknown) => {
  if (!Array.isArray(value) || !value.length) return '-';
  const others = value.length - PREVIEWED;
  return value.slice(0, PREVIEWED).join(' / ') + (others > 0 ? ` …+${others}` : '');
};

const known = ({ value }: LogRow) => value !== '-';
const rowsOf = (values: Record<string, string>): LogRow[] =>
  Object.entries(values).map(([label, value]) => ({ label, value }));

/** How a course came about: what it was made with, how far it is, what came of it, and what looks wrong. */
export function getCourseTaskLogSections(task: GenerateTask) {
  const params = recordOf(task.params);
  const debug = recordOf(params.debug_info);
  const result = recordOf(params.workflow_output);
  const [input, draft, enrich, output, runtime, structured] = [
    'input',
    'draft',
    'enrich',
    'output',
    'runtime',
    'structured_draft_debug',
  ].map((name) => recordOf(debug[name])) as [Noted, Noted, Noted, Noted, Noted, Noted];
  const given = (name: string) => params[name] ?? input[name];
  const isDone = task.status === 'completed';

  const outlineSource = text(draft.outline_source ?? debug.outline_source);
  const entries = draft.outline_entries ?? structured.outline_entries;
  const drafted = draft.draft_node_count ?? structured.node_count;
  const saved = output.saved_node_count ?? result.node_count ?? (isDone ? task.item_count : undefined);
  const limit = given('max_chapters');
  const step = text(debug.current_step, '');
  const model = [given('provider'), given('model')].map((value) => text(value, '')).filter(Boolean);

  return {
    input: rowsOf({
      文件: text(given('source_file_name')),
      标题提示: text(given('title_hint') ?? task.title),
      难度: text(given('difficulty'), 'beginner'),
      章节上限: count(limit),
      每章节点上限: count(given('max_nodes_per_chapter')),
      内容充实: text(given('enrich_content'), '是'),
      模型: model.join(' / ') || '默认',
      会话: text(given('session_id')),
      课程目标: text(given('course_goal')),
    }),
    process: rowsOf({
      当前阶段: text(labelIn(STEPS, step) || debug.current_detail || task.progress_text),
      进度: isNumber(debug.current_progress) ? `${debug.current_progress}%` : '-',
      已完成步骤: steps(debug.steps_completed ?? result.steps_completed),
      文本长度: textLength(runtime.source_text_length),
      目录来源: labelIn(OUTLINE_SOURCES, outlineSource),
      目录条目数: count(entries),
      草稿节点数: count(drafted),
      课时节点数: count(draft.lesson_node_count),
      章节节点数: count(draft.section_node_count),
      已充实节点:
        enrich.enabled === false
          ? '未启用'
          : `${count(enrich.completed_lessons)}/${count(enrich.target_lessons)}`,
      目录预览: preview(draft.outline_preview),
    }).filter(known),
    output: rowsOf({
      课程ID: text(output.course_id ?? result.course_id ?? (isDone ? task.content_id : undefined)),
      课程标题: text(output.course_title ?? result.title),
      落库节点数: count(saved),
      耗时: elapsed(isNumber(result.elapsed_ms) ? result.elapsed_ms : output.elapsed_ms),
    }).filter(known),
    diagnosis: [
      task.error && `错误: ${task.error}`,
      outlineSource === 'llm_catalog' &&
        isNumber(drafted) &&
        drafted <= 3 &&
        'LLM 目录识别出的节点偏少，优先排查模型返回的大纲条目数。',
      isNumber(limit) &&
        isNumber(entries) &&
        entries >= limit &&
        `目录条目数已触达 max_chapters 上限 (${limit})，可能被截断。`,
      isNumber(drafted) &&
        isNumber(saved) &&
        drafted > 0 &&
        saved > 0 &&
        drafted !== saved &&
        `草稿节点数(${drafted})与落库节点数(${saved})不一致，可能在保存时被过滤。`,
      enrich.enabled === false && '内容充实已关闭，节点仅含原始文本摘录。',
      outlineSource.endsWith('_fallback') && '目录使用了兜底策略（均分），未识别到明确的章节结构。',
    ].filter((line) => typeof line === 'string' && line !== '') as string[],
  };
}

export const hasCourseTaskLogSections = ({ task_type }: GenerateTask) => task_type === 'course';

/** How far a course is, in percent; nothing before it has begun. */
export function courseProgress({ params }: GenerateTask) {
  const { current_progress } = recordOf(recordOf(params).debug_info);
  return isNumber(current_progress) && current_progress > 0 ? current_progress : null;
}
