import { agentApi } from '@/lib/api/agents';
import type { QaExplainRequest } from '@/lib/api/generation';
import { studyApi } from '@/lib/api/study';
import { openContent } from '@/lib/library/open-content';
import type { LocalFile } from '@/lib/platform/form-file';

/** Sends the pictures up one after the other, and has the question explained with them. */
export async function askForExplanation(question: QaExplainRequest, pictures: LocalFile[]) {
  const image_urls: string[] = [];
  for (const picture of pictures) {
    const sent = await agentApi.uploadAttachment(picture);
    if (!sent.success) throw new Error(sent.error || '图片上传失败');
    image_urls.push(sent.cos_url);
  }
  return studyApi.generateQaExplainAsync({
    ...question,
    image_urls: image_urls.length ? image_urls : undefined,
  });
}

export const openExplanation = (id: number, title?: string | null) =>
  openContent({ id, content_format: 'qa_explain', title: title || 'AI 讲解' });
