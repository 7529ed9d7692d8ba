/*
 * Fetches what lies behind `uri` whole into a `File` with the given name and type, while
 * `asItLies` changes nothing.
 */
import type { LocalFile } from './form-file';

export const bodyOf = async ({ uri, name, type }: LocalFile): Promise<Blob> =>
  new File([await (await fetch(uri)).blob()], name, { type });

export const asItLies = (file: LocalFile) => file;
