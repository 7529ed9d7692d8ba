import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { type JoinedAgent, updateJoinedAgentConfig } from '@/lib/api/agents';
import { alert, alertError } from '@/lib/platform/dialog';
import { toast } from '@/lib/platform/toast';
import { ToolSwitches } from './ToolSwitches';

vi.mock('@/lib/platform/dialog', () => ({ alert: vi.fn(), alertError: vi.fn() }));
vi.mock('@/lib/platform/toast', () => ({ toast: vi.fn() }));
const save = vi.spyOn(updateJoinedAgentConfig, 'orThrow');

const join = { id: 7, agent_id: 1, agent: {}, personal_config: { tools_config: { search: true } } };
const tools = ['search', 'draw'].map((key, place) => ({ key, label: key, group: '', enabled: !place }));
const onSaved = vi.fn();
const draw = () => screen.getByRole<HTMLInputElement>('switch', { name: 'draw' });

beforeEach(() => {
  vi.clearAllMocks();
});

test('a tool is on at once, and off again where that can’t be saved', async () => {
  render(<ToolSwitches join={join as JoinedAgent} tools={tools} onSaved={onSaved} />);
  const failure = new Error();
  save.mockRejectedValueOnce(failure);
  fireEvent.click(draw());
  expect(draw().checked).toBe(true);
  await waitFor(() =>
    expect(alertError).toHaveBeenCalledWith('保存失败', failure, '工具配置保存失败，请重试'),
  );
  await waitFor(() => expect(draw().checked).toBe(false));

  save.mockResolvedValueOnce(join as JoinedAgent);
  fireEvent.click(draw());
  await waitFor(() => expect(toast).toHaveBeenCalledWith('已添加工具'));
  const personal_config = { tools_config: { strict: true, search: true, draw: true } };
  expect(save).toHaveBeenLastCalledWith({ join_id: 7, personal_config });
  expect(onSaved).toHaveBeenCalledWith({ ...join, personal_config });
});

test('an assistant that isn’t the learner’s keeps its tools', async () => {
  render(<ToolSwitches join={undefined} tools={tools} onSaved={onSaved} />);
  fireEvent.click(draw());
  await waitFor(() => expect(alert).toHaveBeenCalledWith('保存失败', '未找到当前会话对应的 Agent'));
  expect([save.mock.calls.length, draw().checked]).toEqual([0, false]);
});
