import { expect, jest, test } from '@jest/globals';
import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import { type SpeechOptions, speak } from 'expo-speech';
import { speech } from '@/lib/platform/speech';

jest.mock('expo-speech', () => ({ speak: jest.fn(), stop: jest.fn() }));

test('the phone stays awake until the last text has been read', async () => {
  const first = speech.say('第一题');
  const second = speech.say('第二题');
  const [stopped, read] = jest.mocked(speak).mock.calls.map(([, options]) => options as SpeechOptions);
  stopped?.onStopped?.();
  expect(await first).toBe(false);
  expect(activateKeepAwakeAsync).toHaveBeenCalled();
  expect(deactivateKeepAwake).not.toHaveBeenCalled();
  read?.onDone?.();
  expect(await second).toBe(true);
  expect(deactivateKeepAwake).toHaveBeenCalledTimes(1);
});
