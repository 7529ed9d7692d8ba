/*
 * Turns the sizes, times and paths of drive entries into text, and paths into parts and back.
 */
import { fullTime } from '@/lib/time';

const UNITS = ['B', 'KB', 'MB', 'GB', 'TB'];

/** "1.5 KB", "10 KB"; nothing for a size that isn't known. */
export function humanSize(bytes: number | null | undefined) {
  if (!bytes || !(bytes > 0) || bytes === Number.POSITIVE_INFINITY) return '';
  let [size, unit] = [bytes, 0];
  while (size >= 1024 && unit < UNITS.length - 1) [size, unit] = [size / 1024, unit + 1];
  // One decimal only below 10 and above bytes: 1536 gives "1.5 KB", 10240 gives "10 KB".
  return `${size.toFixed(size < 10 && unit ? 1 : 0)} ${UNITS[unit]}`;
}

/** "2026-03-06 14:07" for a time in seconds. */
export const formatTime = (seconds: number | null | undefined) => (seconds ? fullTime(seconds * 1000) : '');

/**
 * Dropping empty parts makes leading, trailing and doubled slashes harmless.
 */
export const splitPath = (path: string) => path.split('/').filter(Boolean);
export const joinPath = (parts: string[]) => `/${parts.join('/')}`;
