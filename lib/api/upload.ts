import { addFile, type LocalFile } from '@/lib/platform/form-file';
import { ApiError, errorText } from './http';
import { API_BASE_URL } from './roots';
import { http } from './session';

type Fields = Record<string, string | number | null | undefined>;

export const bearer = (token: string | null): Record<string, string> =>
  token ? { Authorization: `Bearer ${token}` } : {};

/**
 * Sends a form, once more with a renewed token when the first was refused. `failed` begins the message of a
 * refusal without words of its own.
 */
export async function uploadFile<Answer>(
  path: string,
  file: LocalFile,
  failed: string,
  fields: Fields = {},
): Promise<Answer> {
  const send = async () => {
    const form = new FormData();
    await addFile(form, 'file', file);
    for (const [name, value] of Object.entries(fields))
      if (value !== undefined && value !== null && value !== '') form.append(name, String(value));
    const headers = bearer(await http.getFreshAccessToken());
    return fetch(API_BASE_URL + path, { method: 'POST', headers, body: form });
  };
  let answer = await send();
  if (answer.status === 401 && (await http.refreshAccessToken())) answer = await send();
  const { status } = answer;
  if (answer.ok) return answer.json();
  throw new ApiError(errorText({ status, text: await answer.text() }) || `${failed}${status}`, status);
}
