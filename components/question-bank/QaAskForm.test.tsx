/*
 * Walks the full form through one story: an empty submit, a refused picture, a failed upload and
 * then a successful one. Sign-in, the picture picker and the source dialog are replaced, while the
 * form and its picture row are real. The steps build on each other, since the two pictures picked
 * early must survive the failure to be sent later.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { agentApi } from '@/lib/api/agents';
import { studyApi } from '@/lib/api/study';
import { pickPicture } from '@/lib/platform/picture-picker';
import { QaAskForm } from './QaAskForm';

vi.mock('@/lib/platform/dialog', () => ({ choose: async () => 'library' }));
vi.mock('@/lib/sign-in/signed-in-first', () => ({ signedInToCreate: async () => true }));
vi.mock('@/lib/platform/picture-picker', () => ({ pickPicture: vi.fn() }));
/**
 * A spy calls the real method until it is given an implementation, so the test sets one before it
 * submits pictures.
 */
const upload = vi.spyOn(agentApi, 'uploadAttachment');
const explain = vi.spyOn(studyApi, 'generateQaExplainAsync');

const press = async (name: string) => fireEvent.click(await screen.findByRole('button', { name }));
const ADD = '添加题目配图，拍照或从相册选择';

async function pick(name: string) {
  vi.mocked(pickPicture).mockResolvedValueOnce({ uri: `blob:${name}`, name, type: 'image/png', size: 9 });
  const add = screen.getByRole('button', { name: ADD });
  // The button is disabled while an earlier pick is still running, and a click in that time would
  // be lost.
  await waitFor(() => expect(add.getAttribute('aria-disabled')).not.toBe('true'));
  fireEvent.click(add);
}
const pictures = () => screen.queryAllByLabelText(/^配图 \d$/).length;

test('a question of one’s own goes out with its pictures or not at all, and leaves the form empty', async () => {
  const onAsyncTaskCreated = vi.fn();
  render(
    <QaAskForm
      variant="full"
      source="ai_tab"
      maxImages={2}
      validateUpload={async (name) => name !== 'large.png'}
      onAsyncTaskCreated={onAsyncTaskCreated}
    />,
  );
  await press('生成答疑笔记');
  await screen.findByText('请输入题目文字或添加题目截图');
  // The check refuses large.png, so three picks leave two pictures. That reaches maxImages, and
  // the add button disappears.
  for (const name of ['large.png', 'a.png', 'b.png']) await pick(name);
  await waitFor(() => expect(pictures()).toBe(2));
  expect(screen.queryByRole('button', { name: ADD })).toBeNull();

  upload.mockImplementation(async ({ uri: cos_url }) => ({
    success: true,
    cos_url,
    cos_key: '',
    content_type: '',
  }));
  // Answers one upload only; others fall back to the implementation above. One failure is enough
  // to keep the explanation from being requested.
  upload.mockResolvedValueOnce({ success: false, error: '' });
  await press('生成答疑笔记');
  await screen.findByText('图片上传失败');
  expect([explain.mock.calls.length, pictures()]).toEqual([0, 2]);

  const task = { task_id: 'a', message: '已排队' };
  explain.mockResolvedValueOnce(task);
  await press('生成答疑笔记');
  await waitFor(() => expect(onAsyncTaskCreated).toHaveBeenCalledWith(task));
  // The round trip through JSON drops keys that are undefined, such as the texts left blank.
  expect(JSON.parse(JSON.stringify(explain.mock.lastCall))).toEqual([
    { title: 'AI 答疑笔记', source: 'ai_tab', image_urls: ['blob:a.png', 'blob:b.png'] },
  ]);
  await waitFor(() => expect(pictures()).toBe(0));
});
