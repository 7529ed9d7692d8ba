import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { getZodiac } from '@/lib/chat/zodiac';
import { alert } from '@/lib/platform/dialog';
import { DateInputCard } from './DateInputCard';

vi.mock('@/lib/platform/dialog', () => ({ alert: vi.fn() }));

test('a birth is asked for bit by bit, and told once it is whole', () => {
  const onSubmit = vi.fn();
  render(<DateInputCard card={{ type: 'date_input' }} onSubmit={onSubmit} />);
  const submit = () => fireEvent.click(screen.getByRole('button', { name: '开始解读 →' }));
  const pick = (name: string) => fireEvent.click(screen.getByRole('radio', { name }));
  const write = (field: string, value: string) =>
    fireEvent.change(screen.getByLabelText(field), { target: { value } });

  submit();
  write('出生日期', '1990-05-20');
  expect(screen.getByText('♉ 金牛座')).toBeTruthy();
  submit();
  pick('子时');
  submit();
  expect(vi.mocked(alert).mock.calls.map(([, message]) => message)).toEqual([
    '请输入出生日期（格式：1990-05-20）',
    '请选择出生时辰',
    '请选择性别',
  ]);
  expect(onSubmit).not.toHaveBeenCalled();

  pick('女');
  write('所在城市 (选填)', ' 北京 ');
  submit();
  expect(onSubmit.mock.calls).toEqual([
    [{ birth_date: '1990-05-20', birth_time: '子时', gender: 'female', location: '北京' }],
  ]);
  expect(screen.getByText('已收集完成，AI 正在分析...')).toBeTruthy();
});

test.each([
  ['1990-05-21', '双子座'],
  ['1990-12-31', '摩羯座'],
  ['1990-1-19', '摩羯座'],
  ['05-20', undefined],
  ['1990-13-01', undefined],
  ['1990-05-', undefined],
])('%s is under %s', (date, name) => expect(getZodiac(date)?.name).toBe(name));
