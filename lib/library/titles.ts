import type { ContentItem } from '@/lib/api/library';
import { extensionOf, fileNameOf, formatFileSize } from '@/lib/file-names';
import { formatOf, isMedia, isRemoteImage, normalizeFormat } from './formats';

const withExtension = (title: string, extension: string) =>
  !extension || title.toLowerCase().endsWith(`.${extension}`) ? title : `${title}.${extension}`;

function endingOf(name: string | null | undefined) {
  const { endings = [] } = formatOf(name);
  // A picture can be of many kinds, of which its format names none.
  if (!name || isMedia(name)) return '';
  return name !== normalizeFormat(name) && endings.includes(name) ? name : (endings[0] ?? '');
}

/** What a file is called in the library: as it was uploaded. That a picture was drawn here shows beside it. */
export const getDisplayTitle = ({ original_filename, title, content_format }: ContentItem) =>
  (original_filename || withExtension(title || '未命名', endingOf(content_format))).replace(
    /^知识图解 - /,
    '',
  );

/** What a source is called where learning is listed: by its title, with the ending that tells the kind of file. */
export function sourceMaterialDisplayTitle({
  title,
  original_filename,
  file_url,
  content_format,
}: ContentItem) {
  const ending = [original_filename?.trim(), fileNameOf(file_url)]
    .map(extensionOf)
    .find((extension) => /^[a-z\d]{1,8}$/.test(extension));
  return withExtension(title?.trim() || '资料', ending ?? endingOf(content_format?.trim().toLowerCase()));
}

type FolderCounts = { contents_count?: number; children_count?: number };
type Sized = Pick<ContentItem, 'formatted_size' | 'file_size'>;

/** The size as the server writes it; a file of no bytes has none. */
export function getSizeLabel({ formatted_size, file_size }: Sized) {
  const written = formatted_size?.trim() ?? '';
  return written && !/^0(\.0)? *B$/i.test(written) ? written : formatFileSize(file_size);
}

export function sourceMaterialSubtitleMeta(material: ContentItem) {
  const { derived_content_count: derived, formatted_date, content_format } = material;
  const format = `${content_format?.trim().toLowerCase()} · `;
  const date = formatted_date?.trim() ?? '';
  return [
    derived ? `包含 ${derived} 个内容` : '',
    date.toLowerCase().startsWith(format) ? date.slice(format.length).trim() : date,
    getSizeLabel(material),
  ]
    .filter(Boolean)
    .join(' · ');
}

/** How much lies in a folder; nothing of an empty one. */
export const folderSize = ({ contents_count, children_count }: FolderCounts, unit = '项') =>
  [contents_count ? `${contents_count} ${unit}` : '', children_count ? `${children_count} 子夹` : '']
    .filter(Boolean)
    .join(' · ');

/** The picture that stands for a content in a list, where it can be fetched. */
export const getContentIconPreviewUri = ({ thumbnail_url, file_url, icon }: ContentItem) =>
  [thumbnail_url || file_url, icon].map((address) => address?.trim()).find(isRemoteImage) ?? null;
