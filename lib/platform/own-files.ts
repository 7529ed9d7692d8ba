import { Directory, File, Paths } from 'expo-file-system';

const fileIn = (folder: string, name: string) => new File(Paths.document, folder, name);

/** Copies a picked file into the app's own documents, in place of an earlier one of that name. Tells its address. */
export async function keepOwnFile(folder: string, name: string, uri: string) {
  new Directory(Paths.document, folder).create({ intermediates: true, idempotent: true });
  const arrived = fileIn(folder, `${name}.new`);
  if (arrived.exists) arrived.delete();
  // The earlier one stays usable until the copy is whole.
  await new File(uri).copy(arrived);
  const file = fileIn(folder, name);
  if (file.exists) file.delete();
  await arrived.move(file);
  return file.uri;
}

/** Files elsewhere on the phone aren't the app's to delete. */
export function deleteOwnFile(uri: string) {
  if (!uri.startsWith(Paths.document.uri)) return;
  try {
    new File(uri).delete();
  } catch {}
}
