import { File } from 'expo-file-system';

/** A file on the device; `size` in bytes, where it is known. */
export type LocalFile = { uri: string; name: string; type: string; size?: number };

/**
 * Android turns pictures of a kind that few can read into others, and tells of them as they were: what lies on the
 * phone says what it is.
 */
export function asItLies(file: LocalFile): LocalFile {
  const { type, size, extension } = new File(file.uri);
  if (!type || type === file.type) return { ...file, size };
  return { ...file, type, size, name: file.name.replace(/(\.[^.]*)?$/, extension) };
}

/** The phone's transport reads the file itself. */
export const bodyOf = async (file: LocalFile) => file as unknown as Blob;
