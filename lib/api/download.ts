import { keepInCache } from '@/lib/platform/cache';
import { webAddress } from '@/lib/web-address';
import type { Arguments } from './call';
import { lostConnection, open } from './direct';
import { ApiError } from './error';
import type { Endpoint, Values } from './path';

/** A file in the cache; `filename` is the name to show it and to save it under. */
export type DownloadedFile = { uri: string; filename: string; mimeType: string };

/**
 * A file of the server's: `download('GET /decks/{id}/export', 'deck.{format}')<{ format: string }>`. The name
 * is for a file that comes without one.
 */
export function download<Path extends Endpoint>(endpoint: Path, name: string, defaults: Values = {}) {
  return async <Fields = unknown>(...params: Arguments<Path, Fields>): Promise<DownloadedFile> => {
    const values = { ...defaults, ...(params as Values[])[0] };
    const answer = await open(endpoint, values, { refused: '下载失败：' });
    return keepFile(
      answer,
      name.replace(/\{(\w+)\}/g, (_, field: string) => String(values[field])),
    );
  };
}

/** Puts the file that an answer brings into the cache. */
export const keepFile = (answer: Response, otherwise: string) =>
  keepAs(nameIn(answer.headers.get('content-disposition'), otherwise), answer);

export async function keepAs(filename: string, answer: Response): Promise<DownloadedFile> {
  const [type] = (answer.headers.get('content-type') ?? '').split(';', 1);
  const uri = await keepInCache(answer, filename);
  return { uri, filename, mimeType: type?.trim() || 'application/octet-stream' };
}

/**
 * Asks for what lies at an address of the web, which learns nothing of the learner. `refused` begins the message of
 * a refusal.
 */
export async function fetchAddress(address: string, signal?: AbortSignal, refused = '') {
  const url = webAddress(address);
  if (!url) throw new ApiError('无效的链接');
  const answer = await fetch(url, { signal }).catch(lostConnection);
  if (!answer.ok) throw new ApiError(`${refused}HTTP ${answer.status}`, answer.status);
  return answer;
}

/** Keeps what lies at an address under a name of one's own; a refusal is a failure, and never kept. */
export const downloadToCache = async (address: string, filename: string) =>
  keepAs(filename, await fetchAddress(address, undefined, '下载失败: '));

/** A header may hold the name twice: for everybody, and with all its letters. */
export function nameIn(disposition: string | null, otherwise: string) {
  const [, whole] = /filename\*=UTF-8''"?([^";\r\n]+)/i.exec(disposition ?? '') ?? [];
  const [, plain] = /filename="?([^";\r\n]+)/i.exec(disposition ?? '') ?? [];
  try {
    if (whole) return decodeURIComponent(whole.trim());
  } catch {}
  return plain?.trim() || otherwise;
}
