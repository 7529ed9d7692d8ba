import type { Course, CourseNode, CourseNodeSourceReference } from '@/lib/api/courses';

type Referring = Pick<CourseNode, 'source_reference'>;

/** The reference comes as an object or as its JSON text; whatever is neither says nothing. */
function referenceOf({ source_reference: reference }: Referring): CourseNodeSourceReference {
  try {
    const read: unknown = typeof reference === 'string' ? JSON.parse(reference) : reference;
    return read && typeof read === 'object' ? read : {};
  } catch {
    return {};
  }
}

const VIDEO_ID = /^bv([a-z\d]{6,})$/i;

/** Where a lesson's material comes from: a part of a video, pages of the book, or neither. */
export function readSourceReference(node: Referring) {
  const { bvid, page, part, part_index, p, pdf_pages } = referenceOf(node);
  const [, video] = VIDEO_ID.exec(String(bvid ?? '').trim()) ?? [];
  const asked = page ?? part ?? part_index ?? p;
  const { start, end = start } = pdf_pages ?? {};
  return {
    bvid: video ? `BV${video}` : null,
    part: Number.isFinite(asked) ? Math.max(1, Math.floor(Number(asked))) : 1,
    pages: typeof start === 'number' && typeof end === 'number' ? { start, end } : null,
  };
}

type Pages = { start: number; end: number };

/** The same pages as the document counts them, with the pictures of those that it has. */
export function sourcePages(
  { source_page_offset, source_pages_images }: Pick<Course, 'source_page_offset' | 'source_pages_images'>,
  pages: Pages,
) {
  const offset = source_page_offset ?? 0;
  const [start, end] = [pages.start + offset, pages.end + offset];
  return { start, end, images: (source_pages_images ?? []).slice(Math.max(0, start - 1), Math.max(0, end)) };
}
