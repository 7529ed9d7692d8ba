/*
 * Holds a heading, a paragraph and a list item in turn, and checks which source text each long
 * press hands over.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { MarkdownText } from './MarkdownText';

test('a long press hands over the source of its block, marks included', () => {
  vi.useFakeTimers();
  const pressed = vi.fn();
  render(<MarkdownText onBlockLongPress={pressed}>{'## 标题\n一**二**三\n- 项'}</MarkdownText>);
  const hold = (text: string) => {
    fireEvent.mouseDown(screen.getByText(text), { pageX: 5, pageY: 6, button: 0, buttons: 1 });
    act(() => {
      // Longer than the 350 ms that a block waits before it takes a press as long.
      vi.advanceTimersByTime(400);
    });
    // Lets go and runs out the timers left, so that the next hold starts afresh.
    fireEvent.mouseUp(screen.getByText(text));
    vi.runAllTimers();
  };
  for (const text of ['标题', '二', '项']) hold(text);
  vi.useRealTimers();
  expect(pressed.mock.calls.map(([text]) => text)).toEqual(['标题', '一**二**三', '项']);
});
