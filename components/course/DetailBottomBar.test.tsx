import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { DetailBottomBar } from './DetailBottomBar';

test('the foot of a course names what comes next, and is deaf while that is under way', () => {
  const onPress = vi.fn();
  const { rerender } = render(<DetailBottomBar variant="continue" onPress={onPress} />);
  fireEvent.click(screen.getByRole('button', { name: '继续学习' }));
  rerender(<DetailBottomBar variant="practice" loading onPress={onPress} />);
  fireEvent.click(screen.getByRole('button', { name: '开始练习' }));
  expect(onPress).toHaveBeenCalledTimes(1);
});
