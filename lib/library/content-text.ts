import { fetchAddress } from '@/lib/api/download';
import type { ContentItem } from '@/lib/api/library';
import { loadable } from '@/lib/api/loadable';
import { studyApi } from '@/lib/api/study';
import { useLoad } from '@/lib/load';
import { readsAsMarkdown } from './formats';
import { markdownText } from './markdown-text';
import { unwrapped } from './unwrapped';

/**
 * Some texts are stored on one line, with their line breaks and tabs written out as `\n` and `\t`. What such a
 * pair begins in small letters is a formula: `\neq`, `\times`, `\rho`.
 */
export function normalizeTextContent(text: string) {
  if (/[\r\n]/.test(text.trim())) return text;
  return text.replace(/\\r\\n(?![a-z])|\\n(?![a-z])|\\r(?![a-z]|\\n)/g, '\n').replace(/\\t(?![a-z])/g, '\t');
}

/** `text` is null when the content has neither a text nor a file that can be read. */
export type ContentText = { content: ContentItem; text: string | null };

type Place = { content_id: number; node_id: number | null | undefined };
const readContent = loadable(
  'text of a content',
  async (place: Place, signal: AbortSignal): Promise<ContentText> => {
    const content = await studyApi.getContent(place);
    const { text_content, file_url, content_format, unreadable } = content;
    const isFile = !text_content && !unreadable && file_url;
    const written = isFile ? await (await fetchAddress(file_url, signal)).text() : null;
    const read = readsAsMarkdown(content_format) ? markdownText : unwrapped;
    const text = text_content || (written && read(written));
    return { content, text: text && normalizeTextContent(text) };
  },
);

/** A content with what it says, which stands in the record or in its file. */
export const useContentText = (contentId: number | null, nodeId?: number | null) =>
  useLoad(readContent, contentId !== null && { content_id: contentId, node_id: nodeId });
