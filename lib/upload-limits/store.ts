import { useQuery } from '@tanstack/react-query';
import { libraryApi } from '@/lib/api/library';
import { cache } from '@/lib/load';
import { forgetWithPerson } from '@/lib/person';
import { storage } from '@/lib/platform/storage';
import {
  type FileCategory,
  formatUploadLimitBytes,
  limitBytesOf,
  type UploadFile,
  type UploadLimitsConfig,
  validateUploadFile,
} from './rules';

const KEPT_KEY = 'quorvel:upload-limits-config:v1';
const HALF_AN_HOUR = 30 * 60_000;
const LONG_AGO = 1;
const queryKey = ['upload-limits'];

const isConfig = (reply?: Partial<UploadLimitsConfig> | null): reply is UploadLimitsConfig =>
  Boolean(reply?.limits && reply.current_limits);

cache.setQueryDefaults(queryKey, {
  staleTime: HALF_AN_HOUR,
  gcTime: Number.POSITIVE_INFINITY,
  async queryFn({ signal }) {
    const reply = await libraryApi.getUploadLimitsConfig();
    if (!isConfig(reply)) throw new Error('no upload limits in the answer');
    // Aborted: somebody else has signed in meanwhile.
    if (!signal.aborted) storage.setItem(KEPT_KEY, JSON.stringify(reply)).catch(() => {});
    return reply;
  },
});

/** What this person may upload, as far as it is known. */
export const getUploadLimitsSync = () => cache.getQueryData<UploadLimitsConfig>(queryKey) ?? null;

/** The same for a screen, which is drawn anew when they change. */
export const useUploadLimits = () => useQuery<UploadLimitsConfig>({ queryKey }).data ?? null;

/** Last time's limits hold until the server has been asked. */
export async function hydrateUploadLimitsFromStorage() {
  const kept = await storage
    .getItem(KEPT_KEY)
    .then((text) => JSON.parse(text ?? 'null'))
    .catch(() => null);
  if (isConfig(kept) && !getUploadLimitsSync()) cache.setQueryData(queryKey, kept, { updatedAt: LONG_AGO });
}

/** Asks the server when the limits are older than half an hour, or always. A failure keeps what is known. */
export async function refreshUploadLimits({ force = false } = {}) {
  await cache.fetchQuery({ queryKey, ...(force && { staleTime: 0 }) }).catch(() => {});
  return getUploadLimitsSync();
}

// Another person may have another tier.
forgetWithPerson(() => {
  storage.removeItem(KEPT_KEY).catch(() => {});
  refreshUploadLimits({ force: true });
});

export const getCurrentLimitBytes = (category: FileCategory) => limitBytesOf(getUploadLimitsSync(), category);
export function formatCurrentLimit(category: FileCategory) {
  const limit = getCurrentLimitBytes(category);
  return limit ? formatUploadLimitBytes(limit) : '';
}

/** Whether a file may be uploaded; asks the server first where nothing is known. */
export const checkUploadFile = async (file: UploadFile) =>
  validateUploadFile(file, getUploadLimitsSync() ?? (await refreshUploadLimits()));
