/*
 * Renders the sheet for a lesson with no page images and checks that the slide estimate rests on
 * the lesson's characters.
 */
import { render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { expect, test, vi } from 'vitest';
import { GenerateSheet } from './GenerateSheet';

// The real picker would load the list of models, which this test doesn't need.
vi.mock('./ModelPicker', () => ({ ModelPicker: () => null }));

/**
 * With these metrics given, the provider draws its children at once instead of waiting to be
 * measured.
 */
const frame = { x: 0, y: 0, width: 390, height: 844 };
const insets = { top: 0, bottom: 0, left: 0, right: 0 };

test('where a course’s document has no pages, the text of a lesson tells how many slides it takes', () => {
  render(
    <SafeAreaProvider initialMetrics={{ frame, insets }}>
      <GenerateSheet
        visible
        isLesson
        actionKey="slides"
        actionLabel="PPT"
        pageImages={[]}
        nodeTextCharCount={148}
        onClose={() => {}}
        onConfirm={() => {}}
      />
    </SafeAreaProvider>,
  );
  expect(screen.getByText(/^按约 148 字估算/)).toBeTruthy();
});
