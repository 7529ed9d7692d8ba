import { Directory, File, Paths } from 'expo-file-system';

const fileIn = (folder: string, name: string) => new File(Paths.document, folder, name);

/**
 * Where a file of the app's own documents lies today: after each update of the app, an iPhone has them in another
 * place. What is kept for later is the name.
 */
export const addressOfOwnFile = (folder: string, name: string) => fileIn(folder, name).uri;

/** Copies a picked file into the app's own documents, in place of an earlier one of that name. */
export async function keepOwnFile(folder: string, name: string, uri: string) {
  new Directory(Paths.document, folder).create({ intermediates: true, idempotent: true });
  const arrived = fileIn(folder, `${name}.new`);
  if (arrived.exists) arrived.delete();
  // The earlier one stays usable until the copy is whole.
  await new File(uri).copy(arrived);
  const file = fileIn(folder, name);
  if (file.exists) file.delete();
  await arrived.move(file);
}

/** One that can't be deleted holds nothing up. */
export function deleteOwnFile(folder: string, name: string) {
  try {
    fileIn(folder, name).delete();
  } catch {}
}
