import { ApiError } from '@/lib/api/error';
import { loadable } from '@/lib/api/loadable';
import { studyApi } from '@/lib/api/study';
import { useLoad } from '@/lib/load';

/** A list that came as text; nothing when it isn't one, or is empty. */
function listIn(json: string): string[] | null {
  try {
    const list: unknown = JSON.parse(json);
    return Array.isArray(list) && list.length ? list.map(String) : null;
  } catch {
    return null;
  }
}

async function pagesOf(content_id: number, node_id: number | null) {
  try {
    return (await studyApi.getContent({ content_id, node_id })).pages_images ?? [];
  } catch (error) {
    // What is gone has no pages; any other failure is worth another try.
    if (error instanceof ApiError && error.status === 404) return [];
    throw error;
  }
}

type Pages = {
  given: string;
  sourceId: number | null;
  /** The lesson from which the document was opened. */
  nodeId: number | null;
};
const readPages = loadable(
  'pages of a document',
  async ({ given, sourceId, nodeId }: Pages) => listIn(given) ?? (sourceId ? pagesOf(sourceId, nodeId) : []),
);

/** The page pictures of a document: those that the opener gave, else those of the content. */
export const useDocumentPages = (pages: Pages) => useLoad(readPages, pages, { once: true });
