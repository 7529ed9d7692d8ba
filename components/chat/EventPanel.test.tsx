import { fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, test } from 'vitest';
import { openEventLog } from '@/lib/chat/event-log';
import { ChatInput } from './ChatInput';
import { EventPanel } from './EventPanel';

const nothing = () => {};
const log = openEventLog();

function Chat() {
  const [showsEvents, showEvents] = useState(false);
  return (
    <>
      {showsEvents ? <EventPanel log={log} /> : null}
      <ChatInput
        inputText=""
        onChangeText={nothing}
        onSend={nothing}
        onPickImage={nothing}
        onPickDocument={nothing}
        pendingFiles={[]}
        onRemoveFile={nothing}
        isLoading
        isConnecting={false}
        showEvents={showsEvents}
        onToggleEvents={() => showEvents(!showsEvents)}
      />
    </>
  );
}

test('what an assistant goes through can be looked at while it answers, and cleared', async () => {
  log.note('tool_start', 'search_web');
  for (const piece of ['惯', '性']) log.note('token', piece);
  render(<Chat />);
  expect(screen.queryByText('实时执行过程')).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: '执行过程' }));
  expect(screen.getByText('search_web')).toBeTruthy();
  expect([screen.queryAllByText('惯').length, screen.queryAllByText('性').length]).toEqual([1, 0]);
  fireEvent.click(screen.getByRole('button', { name: '清空' }));
  await screen.findByText('发送消息后显示本次实时执行过程...');
  expect(screen.queryByText('清空')).toBeNull();
});
