/*
 * Checks how a content's kind is found and which viewer opens it. The second test runs through the
 * whole `FORMATS` table, so a newly added format is covered without a change here.
 */
import { expect, it } from 'vitest';
import { FORMATS, formatOf, getFormatLabel, resolvedFormatKey } from './formats';
import { viewerOf } from './viewer';

it('finds the kind of a content by what the server calls it, else by its file', () => {
  const file_url = 'http://host/a.pdf';
  // A format named by the server stays even when unknown, as with zip, but an unknown file ending
  // becomes other. An empty format counts as none, so the file decides.
  for (const [content, key] of [
    [{ content_format: 'DOCX', original_filename: 'a.pdf' }, 'doc'],
    [{ content_format: 'zip' }, 'zip'],
    [{ original_filename: 'Report.PPTX', file_url }, 'ppt'],
    [{ original_filename: 'a.rtf', file_url }, 'doc'],
    [{ original_filename: 'a.zip', file_url }, 'other'],
    [{ content_format: '', file_url }, 'pdf'],
    [{}, 'other'],
  ] as const)
    expect(resolvedFormatKey(content), JSON.stringify(content)).toBe(key);
  expect(getFormatLabel('zip')).toBe('zip');
});

it('opens everything that the app makes without a file, and a file only at an address', () => {
  for (const key of Object.keys(FORMATS)) {
    const bare = viewerOf({ id: 7, content_format: key });
    const filed = viewerOf({ id: 7, content_format: key, title: '讲义', file_url: 'https://host/file' });
    // Viewers that take an address give null without one; the others need just the id.
    expect(Boolean(bare), key).toBe(formatOf(key).viewer.takes !== 'url');
    expect(filed?.params.title, key).toBe('讲义');
  }
  expect(viewerOf({ id: 7, content_format: 'html', file_url: 'javascript:alert(1)' })).toBeNull();
  expect(viewerOf({ id: 7, content_format: 'mindmap' }, { nodeId: 3 })).toMatchObject({
    path: '/mindmap-content',
    params: { contentId: 7, title: '思维导图', nodeId: 3 },
  });
});
