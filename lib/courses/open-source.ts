import type { Course } from '@/lib/api/courses';
import { openContent } from '@/lib/library/open-content';
import { openPath } from '@/lib/navigation';

/** Opens the document that a course was made from: its pages, else whatever shows such a file. */
export function openSource(course: Course) {
  const { source_pages_images, source_file_url } = course;
  const title = course.source_file_name || course.title;
  const sourceId = course.source_content_id ?? course.source_id;
  if (source_pages_images?.length) {
    // A long document's pages would make a long address.
    const pages = sourceId ? { sourceId } : { pagesJson: JSON.stringify(source_pages_images) };
    openPath('/pdf/pdf-page-preview', { title, ...pages });
  } else if (sourceId) openContent({ id: sourceId, title });
  else if (source_file_url) openPath('/file-preview', { url: source_file_url, title });
}
