import { expect, test } from 'vitest';
import type { BiliNodeStatus } from '@/lib/api/media';
import { badgesOf, pillOf, stepsOf, whyNoAudio, whyNoWords } from './transcription';

const RED = '#B91C1C';
const INDIGO = '#4338CA';
const BLUE = '#1D4ED8';
const BEGIN = '点主按钮后开始；就绪后可生成本节内容。';

test.each<
  [BiliNodeStatus, [pill: string, color: string], [next: string, canGoOn: boolean, canRedo: boolean], string]
>([
  [{}, ['未就绪', INDIGO], ['开始准备音频', true, false], BEGIN],
  [{ audio_fetch_status: 'fetching' }, ['生成中…', BLUE], ['生成中…', false, false], '正在进行中'],
  [{ audio_fetch_status: 'failed' }, ['失败', RED], ['重新准备', true, false], BEGIN],
  [{ audio_fetch_status: 'ready' }, ['已就绪', INDIGO], ['生成本节转写', true, false], ''],
  [
    { audio_fetch_status: 'ready', transcribe_status: 'running' },
    ['生成中…', BLUE],
    ['生成中…', false, false],
    '',
  ],
  [
    { audio_fetch_status: 'ready', transcribe_status: 'failed' },
    ['已就绪', RED],
    ['生成本节转写', true, true],
    '',
  ],
  [
    { audio_fetch_status: 'ready', transcribe_status: 'done' },
    ['已就绪', INDIGO],
    ['已完成', false, true],
    '',
  ],
  [
    { audio_fetch_status: 'ready', transcribe_status: 'done', text_length: 269 },
    ['已完成 · 269 字', INDIGO],
    ['已完成', false, true],
    '已就绪。重做请点「强制重做」',
  ],
])('a video at %j', (status, pill, next, hint) => {
  const steps = stepsOf(status);
  expect([pillOf(status).label, pillOf(status).color]).toEqual(pill);
  expect([steps.next, steps.canGoOn, steps.canRedo]).toEqual(next);
  expect(steps.hint || '').toBe(hint);
});

test('what the server says in words of its own is shown as it came', () => {
  const status = { audio_fetch_status: 'queued' } as unknown as BiliNodeStatus;
  expect(badgesOf(status).map(({ label }) => label)).toEqual(['音频: queued', '转写: 未转写']);
  expect([whyNoWords('not_ready'), whyNoWords('quota'), whyNoWords(null)]).toEqual([
    '尚未就绪，请稍后再试',
    '未入队：quota',
    '未入队：未知',
  ]);
  expect([whyNoAudio('forbidden'), whyNoAudio('')]).toEqual(['当前无法入队抓取', '抓取未入队：未知']);
});
