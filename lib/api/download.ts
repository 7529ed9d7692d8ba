import { fetchIntoCache, keepInCache } from '@/lib/platform/cache';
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
  const uri = await keepInCache(answer, filename);
  return { uri, filename, mimeType: typeIn(answer.headers.get('content-type')) };
}

const typeIn = (header: string | null) => header?.split(';', 1)[0]?.trim() || 'application/octet-stream';

/** An address of the web; who is asked there learns nothing of the learner. */
function checked(address: string) {
  const url = webAddress(address);
  if (!url) throw new ApiError('无效的链接');
  return url;
}

/** Asks for what lies at an address, to read it. */
export async function fetchAddress(address: string, signal?: AbortSignal) {
  const answer = await fetch(checked(address), { signal }).catch(lostConnection);
  if (!answer.ok) throw new ApiError(`HTTP ${answer.status}`, answer.status);
  return answer;
}

/** Keeps what lies at an address under a name of one's own; a refusal is a failure, and never kept. */
export async function downloadToCache(address: string, filename: string): Promise<DownloadedFile> {
  const fetched = await fetchIntoCache(checked(address), filename);
  if ('uri' in fetched) return { uri: fetched.uri, filename, mimeType: typeIn(fetched.type) };
  if (!fetched.status) return lostConnection();
  throw new ApiError(`下载失败: HTTP ${fetched.status}`, fetched.status);
}

/** A header may hold the name twice: for everybody, and with all its letters. */
export function nameIn(disposition: string | null, otherwise: string) {
  const [, whole] = /filename\*=UTF-8''"?([^";\r\n]+)/i.exec(disposition ?? '') ?? [];
  const [, plain] = /filename="?([^";\r\n]+)/i.exec(disposition ?? '') ?? [];
  try {
    if (whole) return decodeURIComponent(whole.trim());
  } catch {}
  return plain?.trim() || otherwise;
}
