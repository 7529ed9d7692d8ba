// @vitest-environment node
import { expect, test } from 'vitest';
import type { ContentItem, StudyFolder } from '@/lib/api/library';
import type { ClozeItem } from '@/lib/api/study-items';
import { parseSlidesDeckJson } from '@/lib/slides/deck';
import { testServer } from '../test';

const { signIn, store } = await testServer({ seeded: true });
const STUDIED: Record<string, string> = { flashcard: '/flashcards', cloze: '/cloze' };

test('a new learner begins with a paper and a guide, and all of it opens', async () => {
  const { ask } = await signIn();
  const [guide, ...others] = (await ask<StudyFolder[]>('GET /study/folders')).body;
  expect([guide?.title, others]).toEqual(['新手指南', []]);
  const inGuide = (await ask<ContentItem[]>(`GET /study/contents?folder_id=${guide?.id}`)).body;
  const atRoot = (await ask<ContentItem[]>('GET /study/contents?root_only=true')).body;
  const [text, deck, gaps, map, slides, paper] = await Promise.all(
    [...inGuide, ...atRoot].map(({ id, content_format }) =>
      ask<ContentItem & { total_count?: number; items?: ClozeItem[] }>(
        `GET /study/contents/${id}${STUDIED[content_format ?? ''] ?? ''}`,
      ),
    ),
  );
  expect(await (await fetch(text?.body.file_url ?? '')).text()).toContain('# 三分钟上手翎学');
  const [page = ''] = paper?.body.pages_images ?? [];
  expect((await fetch(page)).headers.get('content-type')).toBe('image/jpeg');
  expect(deck?.body.total_count).toBe(10);
  expect(gaps?.body.items).toHaveLength(6);
  expect(map?.body.text_content).toContain('# 怎样复习才记得牢');
  expect(parseSlidesDeckJson(slides?.body.text_content)?.slides).toHaveLength(4);
  expect(store.folders.count({ is_public: true })).toBe(4);
}, 30_000);
