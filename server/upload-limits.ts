import {
  tooLargeText,
  UPLOAD_LIMIT_ERROR_CODES,
  type UploadFile,
  type UploadLimitsConfig,
  validateUploadFile,
} from '@/lib/upload-limits/rules';
import { refuse } from './refusal';
import type { User } from './store';

const MB = 1024 ** 2;
const limits = {
  guest: { document: 10 * MB, text: 2 * MB, image: 10 * MB, audio: 0, video: 0, apkg: 10 * MB },
  learner: {
    document: 100 * MB,
    text: 20 * MB,
    image: 20 * MB,
    audio: 150 * MB,
    video: 200 * MB,
    apkg: 100 * MB,
  },
};

export function uploadLimitsOf(user: User | null): UploadLimitsConfig {
  const current_tier = user ? 'learner' : 'guest';
  return { limits, current_tier, current_limits: limits[current_tier] };
}

/** Answers the most bytes that a file may have; refuses one that is too large, or of a kind that isn't taken. */
export function checkUpload(user: User, file: UploadFile) {
  const { code, message = '', limitBytes } = validateUploadFile(file, uploadLimitsOf(user));
  if (code) refuseFile(message, code, limitBytes, file.size);
  return limitBytes;
}

export const refuseSize = (size: number, most: number) =>
  refuseFile(tooLargeText(size, most), UPLOAD_LIMIT_ERROR_CODES.FILE_TOO_LARGE, most, size);

const refuseFile = (error: string, error_code: string, limit_bytes: number, current_bytes?: number) =>
  refuse(413, error, { error, error_code, limit_bytes, current_bytes });
