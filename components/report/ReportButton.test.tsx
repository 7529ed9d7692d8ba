/*
 * Runs the report flow through the real button, sheet and dialogs, with `feedbackApi.submit` as
 * the one call that is faked. Before each test the hidden content is cleared and the sheet opened,
 * so a test begins at the empty form.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { beforeEach, expect, test, vi } from 'vitest';
import { DialogHost } from '@/components/ui/DialogHost';
import { feedbackApi } from '@/lib/api/feedback';
import { clearAllHidden, useVisible } from '@/lib/hidden-content';
import { ReportButton } from './ReportButton';

/**
 * One spy for all tests. `mockReset` in the setup clears its calls and any answer still queued.
 */
const submit = vi.spyOn(feedbackApi, 'submit');
/**
 * Measurements given up front, so the provider can draw its children without waiting for a native
 * layout.
 */
const frame = { x: 0, y: 0, width: 390, height: 844 };
const insets = { top: 0, bottom: 0, left: 0, right: 0 };
/**
 * Two of them, to tell hiding the reported course from hiding the whole list.
 */
const courses = [{ id: 41 }, { id: 42 }];

/**
 * The list passes through `useVisible`, so hiding shows on screen, and `DialogHost` draws the
 * alerts the tests look for.
 */
function Courses() {
  const visible = useVisible();
  return (
    <>
      {visible(courses, 'course').map(({ id }) => (
        <Text key={id}>课程 {id}</Text>
      ))}
      <ReportButton targetType="course" targetId={42} />
      <DialogHost />
    </>
  );
}

/**
 * `getByRole` throws unless exactly one button has the name, so each press also checks that it is
 * there.
 */
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));

beforeEach(async () => {
  // Comes before rendering, or course 42 could be missing from the start.
  await clearAllHidden();
  submit.mockReset().mockResolvedValue({});
  vi.spyOn(console, 'error').mockImplementation(() => {});
  render(
    <SafeAreaProvider initialMetrics={{ frame, insets }}>
      <Courses />
    </SafeAreaProvider>,
  );
  press('举报此内容');
  await screen.findByRole('dialog', { name: '举报内容' });
});

test('a refused report keeps what was filled in; a sent one hides its target', async () => {
  // Refuses the first call only; the second gets the empty object from the setup.
  submit.mockRejectedValueOnce(new Error('服务器忙'));
  fireEvent.click(screen.getByRole('radio', { name: '其他' }));
  fireEvent.change(screen.getByLabelText('补充说明（选填）'), { target: { value: ' 抄来的 ' } });
  press('提交举报');
  await screen.findByText('服务器忙');
  press('知道了');
  expect(screen.getByText('课程 42')).toBeTruthy();

  // Nothing is filled in again, so the reason and note in the second call prove that the form
  // outlived the refusal.
  press('提交举报');
  await screen.findByText('举报已提交');
  expect(submit).toHaveBeenCalledTimes(2);
  expect(submit).toHaveBeenLastCalledWith({
    category: 'report',
    content: '【其他】抄来的',
    contact: '',
    source: 'course:42',
    target_type: 'course',
    target_id: '42',
    reason_code: 'other',
  });
  await waitFor(() => expect(screen.queryByText('课程 42')).toBeNull());
  expect(screen.getByText('课程 41')).toBeTruthy();
  expect(localStorage.getItem('hidden_content_ids_v1')).toBe('["course:42"]');
});

// The first press comes before any reason is picked, and the single entry in the calls shows that
// it sent nothing. Hiding starts out ticked, so one click on the checkbox turns it off.
test('without a reason nothing is sent, and hiding is a choice', async () => {
  press('提交举报');
  fireEvent.click(screen.getByRole('radio', { name: '违法内容' }));
  fireEvent.click(screen.getByRole('checkbox'));
  press('提交举报');
  await screen.findByText('举报已提交');
  expect(submit.mock.calls.map(([report]) => report.content)).toEqual(['【违法内容】（用户未补充说明）']);
  expect(screen.getByText('课程 42')).toBeTruthy();
});
