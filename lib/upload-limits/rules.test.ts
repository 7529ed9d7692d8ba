/*
 * Checks by tables and small cases how a file gets its category, how a limit is worded, and how a
 * size is measured, first when a file is picked and then against a tier. No server, cache or
 * screen takes part, so each case is plain input and output.
 */
import { expect, test } from 'vitest';
import {
  categorizeUploadFile,
  formatUploadLimitBytes,
  precheckPickedFile,
  validateUploadFile,
} from './rules';

const MB = 1024 ** 2;

test.each([
  ['photo.HEIC', undefined, 'image'],
  ['Makefile', undefined, 'document'],
  ['.env', 'text/plain', 'text'],
  ['.pdf', 'image/png', 'image'],
  ['notes.md', 'application/octet-stream', 'text'],
  ['scan.pdf', 'image/png', 'document'],
  ['名字.', 'audio/mpeg', 'audio'],
  ['单词.apkg', 'application/zip', 'apkg'],
  [undefined, 'Application/JSON ', 'text'],
])('%s of type %s is %s', (name, type, category) => {
  expect(categorizeUploadFile({ name, type })).toBe(category);
});

// The choice between MB and GB falls before rounding, so 1023.5 MB reads 1024 MB, not 1 GB.
// Anything above zero reads at least 1 MB.
test.each([
  [0, '0 MB'],
  [Number.NaN, '0 MB'],
  [1, '1 MB'],
  [1.5 * MB, '2 MB'],
  [1023.5 * MB, '1024 MB'],
  [1024 * MB, '1 GB'],
  [1536 * MB, '1.5 GB'],
])('%d bytes read %s', (bytes, text) => {
  expect(formatUploadLimitBytes(bytes)).toBe(text);
});

test('a file is measured against the tier of its owner', () => {
  const current_limits = { document: 10 * MB };
  const config = { limits: { free: current_limits }, current_tier: 'free', current_limits };
  const check = (name: string, size?: number, tier = 'free') =>
    validateUploadFile({ name, size }, { ...config, current_tier: tier });
  expect(check('a.pdf', 10 * MB)).toEqual({ ok: true, category: 'document', limitBytes: 10 * MB });
  expect(check('a.pdf').ok).toBe(true);
  // One byte over is refused though both numbers read 10 MB: only the text is rounded, never the
  // comparison.
  expect(check('a.pdf', 10 * MB + 1)).toMatchObject({
    code: 'UPLOAD_FILE_TOO_LARGE',
    message: '文件 10 MB 超过上限 10 MB',
  });
  expect(check('a.mp3', 1)).toMatchObject({ ok: false, message: '当前不支持此文件类型' });
  // The limits have no such tier, so every category counts as not taken.
  expect(check('a.pdf', 1, 'gold').code).toBe('UPLOAD_TYPE_NOT_ALLOWED');
  expect(validateUploadFile({ name: 'a.mp3', size: 1 }, null).ok).toBe(true);
});

// A limit of 0 lets everything pass here, while validateUploadFile refuses it.
test.each([
  [undefined, 0, true, undefined],
  [undefined, 10 * MB, false, 'unknown_size'],
  [10 * MB, 10 * MB, true, undefined],
  [12 * MB, 10 * MB, false, 'too_large'],
])('a picked file of %s bytes under a limit of %i', (size, limit, ok, reason) => {
  expect(precheckPickedFile({ name: 'a.pdf', size }, limit)).toMatchObject({ ok, ...(reason && { reason }) });
});
