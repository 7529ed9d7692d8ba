import { expect, test } from 'vitest';
import { mindmapDictationMatch } from './dictation';

test.each([
  ['Cell 膜。', 'cell（膜）', true],
  ['对立统一吧', '对立统一律', true],
  ['兄弟姐妹、祖父母', '第二顺序：兄弟姐妹、祖父母', true],
  ['对立统二', '对立统一', false],
  ['对立统一律', '对立统一', true],
  ['', '对立统一', false],
  ['。', '！', true],
])('%j for %j: %s', (answer, title, expected) => expect(mindmapDictationMatch(answer, title)).toBe(expected));
