import { expect, test } from 'vitest';
import type { CourseNode } from '@/lib/api/courses';
import { readSourceReference, sourcePages } from './sources';
import { bilibiliPageUrlFromNode, pickFirstBilibiliCompanionUrl } from './video';

const node = (fields: Partial<CourseNode>): CourseNode => ({ id: 1, course_id: 1, title: '', ...fields });
const SITE = 'https://www.bilibili.com/video';

test.each<[Partial<CourseNode>, string]>([
  [
    { external_url: ' https://m.bilibili.com/video/BV1xx411c7mD ' },
    'https://m.bilibili.com/video/BV1xx411c7mD',
  ],
  [{ external_url: 'https://b23.tv/abc' }, 'https://b23.tv/abc'],
  // The site's name in somebody else's address makes it no page of the site.
  [{ external_url: 'https://example.com/?from=www.bilibili.com' }, ''],
  [{ external_url: 'https://bilibili.com.example.com/' }, ''],
  [{ external_url: 'https://example.com/', source_type: 'bili_video' }, 'https://example.com/'],
  [{ source_reference: '{"bvid":"bv1xx411c7mD","p":2.9}' }, `${SITE}/BV1xx411c7mD?p=2`],
  [{ source_reference: { bvid: 'BV1xx411c7mD', page: -4, p: 3 } }, `${SITE}/BV1xx411c7mD`],
  [{ source_reference: '{"bvid":"BV1xx411","part":"3"}' }, `${SITE}/BV1xx411`],
  [{ source_reference: { bvid: 'BV12345' } }, ''],
  [{ source_reference: 'null' }, ''],
  [{ source_reference: '{' }, ''],
])('a lesson with %j leads to the video %s', (fields, address) => {
  expect(bilibiliPageUrlFromNode(node(fields))).toBe(address);
});

test('the first lesson with a video stands for the course, and no chapter does', () => {
  const at = (sort_order: number, part: number, node_type = 'lesson') =>
    node({ sort_order, node_type, source_reference: { bvid: 'BV1xx411c7mD', part } });
  const nodes = [at(3, 3), at(0, 9, 'chapter'), node({ sort_order: 1 }), at(2, 2)];
  expect(pickFirstBilibiliCompanionUrl(nodes)).toBe(`${SITE}/BV1xx411c7mD?p=2`);
});

test('pages of the book are found in its document', () => {
  const { pages } = readSourceReference(node({ source_reference: { pdf_pages: { start: 3, end: 5 } } }));
  const course = { source_page_offset: 2, source_pages_images: ['1', '2', '3', '4', '5', '6'] };
  expect(pages && sourcePages(course, pages)).toEqual({ start: 5, end: 7, images: ['5', '6'] });
  expect(readSourceReference(node({ source_reference: '{"pdf_pages":{"start":4}}' })).pages).toEqual({
    start: 4,
    end: 4,
  });
});
