import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { FortuneCard } from './FortuneCard';

test('a reading tells what it holds, and more on demand', () => {
  const card = { type: 'fortune', birth_date: '1990-05-20', birth_time: '子时', gender: 'male' };
  render(<FortuneCard card={{ ...card, career: '稳中有进', health: '早睡', lucky_number: 7 }} />);
  for (const text of ['1990-05-20 · 子时 · 男', '★★★★☆', '稳中有进', '幸运数字 7'])
    expect(screen.getByText(text)).toBeTruthy();
  expect([screen.queryByText('早睡'), screen.queryByText('财运')]).toEqual([null, null]);
  fireEvent.click(screen.getByRole('button', { name: '展开更多' }));
  expect(screen.getByText('早睡')).toBeTruthy();
  expect(screen.queryByText('展开更多')).toBeNull();
});
