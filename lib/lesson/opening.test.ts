/*
 * Checks which screen and parameters `placeOf` picks for a step. The table covers steps settled
 * without a request of their own being mocked, while the later tests replace calls of `studyApi`
 * to steer the choice by content format or by question bank. Answers queued with `Once` are used
 * up in order, so the calls of `open` can't be rearranged freely.
 */
import { expect, test, vi } from 'vitest';
import type { NodeBankLink } from '@/lib/api/courses';
import type { ContentItem } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { placeOf } from './opening';
import type { Step } from './steps';

const lesson = { id: 5, title: '力', courseId: 2, courseTitle: '力学', source: '', bankLinks: [] };
const open = async (step: Partial<Step>, bankLinks: NodeBankLink[] = []) => {
  const place = await placeOf({ key: '', number: 1, title: '小测', ...step }, { ...lesson, bankLinks });
  // The round trip through JSON drops parameters that are undefined, such as `nodeItemId` for a
  // step without an item.
  return place && [place.path, JSON.parse(JSON.stringify(place.params))];
};
const within = { nodeId: 5, courseId: 2, title: '小测' };

test.each<[string, Partial<Step>, unknown]>([
  [
    'cards begin with their chapters',
    { item_type: 'flashcard', content_id: 3, itemId: 9 },
    ['/anki', { ...within, contentId: 3, nodeItemId: 9 }],
  ],
  [
    'a video of the app’s own needs no content',
    { item_type: 'Video', text_content: 'asset:intro' },
    ['/video/player', { ...within, localAssetKey: 'intro', description: '' }],
  ],
  [
    'a lesson within, that gives nothing itself',
    { item_type: 'text', lessonId: 8 },
    ['/course/node/[id]', { id: 8, courseTitle: '力学', source: 'channel' }],
  ],
  [
    'what that lesson gives first',
    { item_type: 'mindmap', lessonId: 8, content_id: 3 },
    ['/mindmap-content', { ...within, contentId: 3 }],
  ],
  ['nothing at all', { item_type: 'text' }, null],
])('%s', async (_, step, place) => {
  expect(await open(step)).toEqual(place);
});

test('a kind that says little is opened by the format of its content', async () => {
  const content = (fields: Partial<ContentItem>) =>
    vi.spyOn(studyApi, 'getContent').mockResolvedValueOnce({ id: 3, ...fields });
  const step = { item_type: 'reading', content_id: 3, title: '' };
  content({ content_format: 'markdown', title: '讲义' });
  // The step's own title is blank, so the one of the loaded content is expected.
  expect(await open(step)).toMatchObject(['/text-content', { contentId: 3, title: '讲义' }]);
  content({ content_format: 'hologram' });
  expect(await open(step)).toBeNull();
});

test('each quiz is practised in its own bank, else in that of the lesson', async () => {
  const routing = vi.spyOn(studyApi, 'getQuizRoutingMeta');
  const quiz = { item_type: 'Practice', content_id: 3, itemId: 9 };
  const itself = ['/question-bank/practice', { ...within, contentId: 3, nodeItemId: 9 }];
  // With no bank linked to the lesson, `linkedBank` returns before it asks for the routing.
  expect(await open(quiz)).toEqual(itself);
  const chapter = { id: 1, bank_id: 6, group_id: 4 };
  routing.mockResolvedValueOnce({ bank_id: 7 });
  expect(await open(quiz, [chapter])).toEqual(itself);
  // A failed request counts as having an own bank, so the quiz still opens by its content.
  routing.mockRejectedValueOnce(new Error());
  expect(await open(quiz, [chapter])).toEqual(itself);

  // This answer stays for the remaining calls: no own bank, so the lesson's link is used.
  routing.mockResolvedValue({ bank_id: null });
  expect(await open(quiz, [chapter])).toEqual([itself[0], { ...(itself[1] as object), id: 6, groupId: 4 }]);
  // A link whose group has children, or that names no group, opens the bank as a whole.
  for (const link of [
    { ...chapter, has_children: true },
    { id: 1, bank_id: 6 },
  ])
    expect(await open(quiz, [link])).toEqual(['/question-bank/[id]', { id: 6 }]);
});
