/** A call that failed. Its message is what the learner reads; `status` is 0 when no answer came. */
export class ApiError extends Error {
  constructor(
    message: string,
    readonly status = 0,
    /** What the refusal says beside its text. */
    readonly fields: Record<string, unknown> = {},
  ) {
    super(message);
  }
}

/** 0 when no answer came. */
export const statusOf = (error: unknown) => (error instanceof ApiError ? error.status : 0);
/** The server understood and said no: asking again would change nothing. */
export const isRefusal = (error: unknown) => [400, 403, 404, 409, 413, 422].includes(statusOf(error));
/** The server failed at this one thing; what else is to be sent may well arrive. */
export const isAboutThis = (error: unknown) => statusOf(error) >= 400 && statusOf(error) !== 401;

export const SIGN_IN_AGAIN = '登录后可使用完整功能哦';
export const LOST_CONNECTION = '网络请求失败，请检查域名/HTTPS/证书';

type Refusal = { status: number; text: string };

/** What the server says of a refusal, as one line; empty when it says nothing. */
export function extractErrorDetail({ status, text }: Refusal): string {
  if (!text) return '';
  try {
    const body = JSON.parse(text);
    const detail = body.detail;
    if (!detail) return body.message ? String(body.message) : JSON.stringify(body);
    if (typeof detail === 'string') return detail;
    if (Array.isArray(detail)) return detail.map((entry) => entry?.msg ?? JSON.stringify(entry)).join('; ');
    return JSON.stringify(detail);
  } catch {
    return `请求失败: ${status}`;
  }
}

export function refusalOf(answer: Refusal, otherwise: string) {
  let fields: Record<string, unknown> = {};
  try {
    fields = { ...JSON.parse(answer.text) };
  } catch {}
  return new ApiError(extractErrorDetail(answer) || otherwise, answer.status, fields);
}
