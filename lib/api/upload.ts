import { bodyOf, type LocalFile } from '@/lib/platform/form-file';
import type { Arguments } from './call';
import { lostConnection } from './direct';
import { refusalOf } from './error';
import { bearer } from './http';
import { type Endpoint, fill, type Values } from './path';
import { API_BASE_URL } from './roots';
import { http } from './session';

export type Progress = (sent: number, total: number) => void;
type Sending = {
  method: string;
  url: string;
  headers: Record<string, string>;
  body: FormData | Blob;
  onProgress?: Progress;
};

/** `fetch` holds a phone's whole file in memory, and tells nothing until all of it has gone. */
export const send = ({ method, url, headers, body, onProgress }: Sending) =>
  new Promise<{ status: number; text: string }>((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open(method, url);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.onload = () => resolve({ status: request.status, text: request.responseText });
    request.onerror = reject;
    if (onProgress) request.upload.onprogress = ({ loaded, total }) => onProgress(loaded, total);
    request.send(body);
  }).catch(lostConnection);

/**
 * A file in a form, with further fields: `upload('POST /decks/{id}/cover')<Deck, { title?: string }>`.
 * `refused` begins the message of a refusal without words of its own.
 */
export function upload<Path extends Endpoint>(endpoint: Path, refused = '上传失败：HTTP ') {
  return async <Answer, Fields = unknown>(
    ...[params, onProgress]: [...Arguments<Path, Fields & { file: LocalFile }>, onProgress?: Progress]
  ): Promise<Answer> => {
    const { method, path, rest } = fill(endpoint, params as Values);
    const { file, ...fields } = rest;
    const form = new FormData();
    form.append('file', await bodyOf(file as LocalFile));
    for (const [name, value] of Object.entries(fields))
      if (value !== undefined && value !== null && value !== '') form.append(name, String(value));
    // Picked once more, the same file lies elsewhere on the phone.
    const call = `${path} ${JSON.stringify({ ...fields, file: { ...(file as LocalFile), uri: '' } })}`;
    return http.byName(call, async (name) => {
      const answer = await http.withToken((token) => {
        const headers = { ...bearer(token), 'Idempotency-Key': name };
        return send({ method, url: API_BASE_URL + path, headers, body: form, onProgress });
      });
      if (answer.status < 200 || answer.status > 299) throw refusalOf(answer, refused + answer.status);
      return JSON.parse(answer.text);
    });
  };
}
