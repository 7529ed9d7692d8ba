import { extensionOf } from '@/lib/file-names';

const OFFICE = 'application/vnd.openxmlformats-officedocument';

/** The families of files that a screen can say it takes. */
export const UPLOAD_TOKENS: Record<string, { extensions: string[]; mimeTypes: string[] }> = {
  pdf: { extensions: ['pdf'], mimeTypes: ['application/pdf'] },
  word: {
    extensions: ['doc', 'docx'],
    mimeTypes: ['application/msword', `${OFFICE}.wordprocessingml.document`],
  },
  excel: {
    extensions: ['xls', 'xlsx'],
    mimeTypes: ['application/vnd.ms-excel', `${OFFICE}.spreadsheetml.sheet`],
  },
  anki: {
    extensions: ['apkg'],
    mimeTypes: ['application/zip', 'application/octet-stream', 'application/x-zip-compressed'],
  },
  ppt: { extensions: ['pptx'], mimeTypes: [`${OFFICE}.presentationml.presentation`] },
  txt: { extensions: ['txt'], mimeTypes: ['text/plain'] },
  markdown: { extensions: ['md', 'markdown'], mimeTypes: ['text/markdown'] },
  csv: { extensions: ['csv'], mimeTypes: ['text/csv'] },
  image: {
    extensions: ['jpg', 'jpeg', 'png', 'gif', 'webp', 'bmp', 'heic', 'heif', 'tiff', 'tif'],
    mimeTypes: ['image/*'],
  },
};

/** The ending of the name decides; a picture may also be known by its type alone. */
export function isPickedFileAllowedByUploadTokens(
  name: string,
  mimeType: string | null | undefined,
  tokens: string[],
) {
  const extension = extensionOf(name);
  const isImage = /^\s*image\//i.test(mimeType ?? '');
  return tokens
    .map((token) => token.toLowerCase())
    .some(
      (token) =>
        (token === 'image' && isImage) || UPLOAD_TOKENS[token]?.extensions.includes(extension) === true,
    );
}
