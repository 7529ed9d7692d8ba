import { expect, it } from 'vitest';
import { extensionOf } from '@/lib/file-names';
import {
  getDisplayTitle,
  getSizeLabel,
  sourceMaterialDisplayTitle,
  sourceMaterialSubtitleMeta,
} from './titles';
import { isPickedFileAllowedByUploadTokens } from './upload-tokens';

const content = (fields: object) => ({ id: 1, ...fields });

it.each([
  [{ original_filename: 'Report.PDF', title: '报告' }, 'Report.PDF', '报告.pdf'],
  [{ title: 'notes', content_format: 'markdown' }, 'notes.md', 'notes.md'],
  [{ title: 'Notes.MD', content_format: 'md' }, 'Notes.MD', 'Notes.MD'],
  [{ title: '', content_format: 'pdf' }, '未命名.pdf', '资料.pdf'],
  [{ title: '讲义', file_url: 'https://host/x.y/a.docx?key=1.2' }, '讲义', '讲义.docx'],
  [{ title: '脑图', content_format: 'mindmap', original_filename: null }, '脑图', '脑图'],
])('calls %j by its file and by its title', (fields, inLibrary, inFeed) => {
  expect(getDisplayTitle(content(fields))).toBe(inLibrary);
  expect(sourceMaterialDisplayTitle(content(fields))).toBe(inFeed);
});

it('writes the size once, and no size of nothing', () => {
  expect(getSizeLabel({ formatted_size: '0 B', file_size: 2048 })).toBe('2.0KB');
  expect(getSizeLabel({ formatted_size: '0 B' })).toBe('');
  expect(getSizeLabel({ file_size: 1023 })).toBe('1023B');
  expect(
    sourceMaterialSubtitleMeta(
      content({ derived_content_count: 3, formatted_date: 'PDF · 3月5日', content_format: 'pdf' }),
    ),
  ).toBe('包含 3 个内容 · 3月5日');
});

it('takes a picked file by its ending, and a picture also by its type', () => {
  expect(isPickedFileAllowedByUploadTokens('IMG_1.HEIC', '', ['image'])).toBe(true);
  expect(isPickedFileAllowedByUploadTokens('scan', 'image/png', ['image'])).toBe(true);
  expect(isPickedFileAllowedByUploadTokens('scan', 'image/png', ['pdf', 'word'])).toBe(false);
  expect(isPickedFileAllowedByUploadTokens('旧课件.ppt', null, ['PPT'])).toBe(false);
  expect(['.pdf', 'a.', 'a', 'a.b.Pdf '].map(extensionOf)).toEqual(['', '', '', 'pdf']);
});
