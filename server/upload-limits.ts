import { type UploadFile, type UploadLimitsConfig, validateUploadFile } from '@/lib/upload-limits/rules';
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

/** Refuses what is too large for this person, or of a kind that isn't taken; answers the most bytes it may have. */
export function checkUpload(user: User, file: UploadFile) {
  const { code, message = '', limitBytes } = validateUploadFile(file, uploadLimitsOf(user));
  if (code)
    refuse(413, message, {
      error: message,
      error_code: code,
      limit_bytes: limitBytes,
      current_bytes: file.size,
    });
  return limitBytes;
}
