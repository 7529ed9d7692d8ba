import { alert } from '@/lib/platform/dialog';
import { formatUploadLimitBytes, UPLOAD_LIMIT_ERROR_CODES, type UploadCheckResult } from './rules';
import { checkUploadFile, refreshUploadLimits } from './store';

type Refusal = Pick<UploadCheckResult, 'code' | 'message' | 'limitBytes'>;
const { FILE_TOO_LARGE, TYPE_NOT_ALLOWED } = UPLOAD_LIMIT_ERROR_CODES;

function tellUploadRefusal({ code, message = '该文件不允许上传', limitBytes }: Refusal, size = 0) {
  const limit = size && limitBytes ? `\n当前档位上限：${formatUploadLimitBytes(limitBytes)}` : '';
  alert(code === TYPE_NOT_ALLOWED ? '暂不支持该文件类型' : '文件超出上限', message + limit);
}

/** Whether a file may be uploaded; the learner is told why not. */
export async function precheckUploadFile(name: string, type?: string, size?: number) {
  const verdict = await checkUploadFile({ name, type, size });
  if (!verdict.ok) tellUploadRefusal(verdict, size);
  return verdict.ok;
}

/** Tells of a refusal that the server's limits made; answers false for one that had another reason. */
export function toldByLimits(refusal: Record<string, unknown>, size?: number) {
  const code = [FILE_TOO_LARGE, TYPE_NOT_ALLOWED].find((one) => one === refusal.error_code);
  if (!code) return false;
  const message = refusal.error ? String(refusal.error) : undefined;
  tellUploadRefusal({ code, message, limitBytes: Number(refusal.limit_bytes) || 0 }, size);
  // They have changed since the app asked for them.
  refreshUploadLimits({ force: true });
  return true;
}
