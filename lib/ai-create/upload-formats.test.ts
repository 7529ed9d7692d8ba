/*
 * Checks how the server's lists of upload formats are laid over the app's own, and which media
 * types the file picker gets for a tab's tokens. The defaults serve as the expected values, so a
 * list that can't be used must leave its tab untouched.
 */
import { expect, test } from 'vitest';
import {
  buildMimeTypesFromTokens,
  DEFAULT_TAB_UPLOAD_FORMATS,
  mergeTabUploadFormatsFromApi,
} from './upload-formats';

test.each([
  ['other spellings, repeats and what is unknown', ['PDF', ' Word ', 'pdf', 'pptx', 7], ['pdf', 'word']],
  ['nothing that is known', ['pptx', null], DEFAULT_TAB_UPLOAD_FORMATS.upload],
  ['no list', 'pdf', DEFAULT_TAB_UPLOAD_FORMATS.upload],
])('the server names %s', (_, upload, expected) => {
  // `constructor` is inherited by every plain object but is no tab, so it must not show up in the
  // result. Flashcard isn't named and keeps its default.
  const merged = mergeTabUploadFormatsFromApi({ upload, constructor: ['pdf'], course: ['ppt'] });
  expect(merged).toEqual({ ...DEFAULT_TAB_UPLOAD_FORMATS, upload: expected, course: ['ppt'] });
});

test('the picker knows every format that is taken by its types', () => {
  expect(buildMimeTypesFromTokens(DEFAULT_TAB_UPLOAD_FORMATS.upload)).toEqual([
    'application/pdf',
    'application/msword',
    'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
    'application/vnd.ms-excel',
    'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
    'image/*',
  ]);
});
