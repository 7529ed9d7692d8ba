/** "pdf" for "讲义.PDF"; nothing for a name without a dot inside it. */
export function extensionOf(name: string | null | undefined) {
  const dot = name?.lastIndexOf('.') ?? -1;
  return name && dot > 0
    ? name
        .slice(dot + 1)
        .trim()
        .toLowerCase()
    : '';
}

/** The file's name in an address or a path. */
export const fileNameOf = (address: string | null | undefined) =>
  address?.replace(/[?#].*$/s, '').replace(/^.*[/\\]/s, '') ?? '';

/** The name to keep a file under: "讲义" and an address that ends in ".docx" give "讲义.docx". */
export function fileNameFor(title: string, address: string) {
  const name = fileNameOf(address);
  const ending = extensionOf(name);
  if (!title || !ending || extensionOf(title) === ending) return title || name;
  return `${title}.${ending}`;
}

/** A title as a file name that every system takes: letters, digits and Chinese stay. */
export const safeFilename = (title: string) => title.replace(/[^\w\u4e00-\u9fa5-]/g, '_');

/** 1536 gives "1.5KB"; nothing for a size that isn't known. */
export function formatFileSize(bytes: number | null | undefined) {
  if (!bytes || !(bytes > 0)) return '';
  if (bytes < 1024) return `${bytes}B`;
  const step = bytes < 1024 ** 2 ? 1 : bytes < 1024 ** 3 ? 2 : 3;
  return `${(bytes / 1024 ** step).toFixed(1)}${['', 'KB', 'MB', 'GB'][step]}`;
}
