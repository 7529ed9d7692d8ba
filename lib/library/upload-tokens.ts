import { extensionOf } from '@/lib/file-names';
import { formatOf } from './formats';

/** The presentations of old can't be read. */
const UNREADABLE = 'ppt';

/**
 * Whether a picked file is of one of the formats that a screen takes, by whichever name it calls them: "word",
 * "anki". The ending of the file decides; a picture may also be known by its type alone.
 */
export function isPickedFileAllowedByUploadTokens(
  name: string,
  mimeType: string | null | undefined,
  tokens: string[],
) {
  const extension = extensionOf(name);
  const isPicture = /^\s*image\//i.test(mimeType ?? '');
  return tokens
    .map(formatOf)
    .some(
      ({ holds, endings = [] }) =>
        (isPicture && holds === 'picture') || (endings.includes(extension) && extension !== UNREADABLE),
    );
}
