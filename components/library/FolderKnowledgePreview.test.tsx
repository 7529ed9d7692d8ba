/*
 * Renders a shared folder without rows and clicks both buttons below the list, to check that a
 * disabled action stays silent while the other one is called.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { FolderKnowledgePreview } from './FolderKnowledgePreview';

// Its pictures are the app bundler's, and an empty folder shows none.
vi.mock('./LeadingMark', () => ({}));

test('a folder can end in what is to be done with it', () => {
  const [take, look] = [vi.fn(), vi.fn()];
  render(
    <FolderKnowledgePreview
      mode="shared"
      folder={{ title: '高中物理', contentsCount: 0, childrenCount: 0 }}
      childrenRows={[]}
      contentRows={[]}
      hintIconName="information-circle-outline"
      hintText="领取后查看"
      primaryAction={{ label: '领取', onPress: take, disabled: true }}
      secondaryAction={{ label: '先看看', onPress: look }}
      onOpenChild={vi.fn()}
      onOpenContent={vi.fn()}
    />,
  );
  for (const name of ['领取', '先看看']) fireEvent.click(screen.getByRole('button', { name }));
  // Both buttons were clicked once: take is disabled and counts 0 calls, look counts 1.
  expect([take.mock.calls.length, look.mock.calls.length]).toEqual([0, 1]);
});
