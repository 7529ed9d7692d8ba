import type { ContentItem } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { openTab } from '@/lib/navigation';
import { alert } from '@/lib/platform/dialog';
import type { IconName } from '@/lib/theme/icon-name';
import { formatOf, resolvedFormatKey } from './formats';

type Selection = {
  glyph: IconName;
  title: string;
  /** The tab of the AI-create screen that the picked content goes to. */
  activeTab: string;
  canUse: (content: ContentItem) => boolean;
  refusal: string;
  /** A format that its tab takes beside documents. */
  alsoTakes?: string;
};

const hasFile = ({ file_url }: ContentItem) => Boolean(file_url);
const hasFileOrText = (content: ContentItem) => hasFile(content) || Boolean(content.text_content);

/** What a source is picked for, by the name that the AI-create screen gives it. */
export const SELECTIONS = {
  course_source: {
    glyph: 'library-outline',
    title: '选择一个"我的文件"生成AI课程',
    activeTab: 'course',
    canUse: hasFile,
    refusal: '该资料当前没有可用于生成课程的文件',
  },
  quiz_source: {
    glyph: 'help-circle-outline',
    title: '选择一个"我的文件"出题（生成练习题）',
    activeTab: 'upload',
    canUse: hasFileOrText,
    refusal: '该资料当前没有可用于出题的内容',
  },
  flashcard_source: {
    glyph: 'albums-outline',
    title: '选择一个"我的文件"生成记忆卡',
    activeTab: 'flashcard',
    canUse: hasFileOrText,
    refusal: '该资料当前没有可用于生成记忆卡的原始内容',
    alsoTakes: 'apkg',
  },
} satisfies Record<string, Selection>;

export const selectionOf = (name: string): Selection | undefined =>
  Object.hasOwn(SELECTIONS, name) ? SELECTIONS[name as keyof typeof SELECTIONS] : undefined;

/** A document of the learner's own, not something that was made from one. */
export function isSelectableSourceDocument(content: ContentItem, { alsoTakes }: Selection) {
  const format = resolvedFormatKey(content);
  return content.source_type !== 'ai_generate' && (formatOf(format).isSource || format === alsoTakes);
}

/** Title and text of the notice that a content can't be used there; null when it can. */
export function unfitFor(selection: Selection, content: ContentItem): [string, string] | null {
  if (!isSelectableSourceDocument(content, selection))
    return ['请选择原始资料', '请从"我的文件"中选择上传的 PDF、文档、图片等原始资料'];
  if (content.unreadable) return ['无法读取', content.unreadable];
  return selection.canUse(content) ? null : ['暂不支持', selection.refusal];
}

/** Goes back to the AI-create screen with the content, or says why it can't be used there. */
export async function pickSource(selection: Selection, listed: ContentItem) {
  // Lists leave the text out.
  const content = await studyApi.getContent({ content_id: listed.id }).catch(() => listed);
  const unfit = unfitFor(selection, content);
  if (unfit) return alert(...unfit);
  openTab({
    pathname: '/(tabs)/ai-create',
    params: {
      activeTab: selection.activeTab,
      selectedContentId: String(content.id),
      selectedContentTitle: content.title || listed.title || '我的文件',
      selectionToken: String(Date.now()),
    },
  });
}
