import { act, renderHook, waitFor } from '@testing-library/react';
import { beforeEach, expect, test } from 'vitest';
import { setPerson } from '@/lib/person';
import { useDraft } from './draft';

const open = (content = '') => renderHook(() => useDraft('general', { content, contact: '' }));
const write = async (content: string, brought = '') => {
  const { result, unmount } = open(brought);
  await act(async () => result.current.put({ content }));
  unmount();
};
const shown = async (content: string, brought = '') => {
  const { result } = open(brought);
  await waitFor(() => expect(result.current.fields.content).toBe(content));
  await act(async () => {});
  expect(result.current.fields.content).toBe(content);
};

beforeEach(() => localStorage.clear());

test('each draft is found by whoever wrote it, a guest’s by who signs in', async () => {
  setPerson(null);
  await write('游客写的');
  setPerson({ id: 1 });
  await shown('游客写的');
  await write('甲写的');
  setPerson({ id: 2 });
  await shown('');
  await write('乙写的');
  await write('');
  setPerson({ id: 1 });
  await shown('甲写的');
});

test('what was brought along stands first, until it has been changed', async () => {
  setPerson({ id: 1 });
  await write('先前写的');
  await shown('第三题', '第三题');
  await write('第三题没有解析', '第三题');
  await shown('第三题没有解析', '第三题');
  await shown('第四题', '第四题');
});

test('what somebody has written stays for them while they sign in again, and leaves the page with them', async () => {
  setPerson({ id: 1 });
  const { result } = open();
  await act(async () => result.current.put({ content: '甲写的' }));
  const shown: string[] = [];
  for (const change of [
    () => setPerson(null, '登录已过期'),
    () => setPerson({ id: 1 }),
    () => setPerson(null, '登录已过期'),
    () => setPerson({ id: 2 }),
    () => setPerson(null),
    () => setPerson({ id: 1 }),
  ]) {
    await act(async () => change());
    shown.push(result.current.fields.content);
  }
  expect(shown).toEqual(['甲写的', '甲写的', '甲写的', '', '', '甲写的']);
});
