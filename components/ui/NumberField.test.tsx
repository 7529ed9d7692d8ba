/*
 * Types into a number field whose value is held by a parent, then compares the text shown with the
 * number held. The two may differ, as with an empty field.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, test } from 'vitest';
import { NumberField } from './NumberField';

/**
 * Starts at 5 and feeds each change back, as the field relies on its parent to do.
 */
function Held(bounds: { least: number; most?: number; otherwise?: number; decimal?: boolean }) {
  const [value, setValue] = useState(5);
  return (
    <>
      <NumberField label="数量" value={value} onChange={setValue} {...bounds} />
      <output>{value}</output>
    </>
  );
}

// With 50 the held number is cut to 20, so the typed text no longer matches and gives way. "1."
// already reads as 1 and stays.
test.each([
  // What was typed, what the field shows then, and what is held.
  [{ least: 1, most: 20 }, '12', '12', 12],
  [{ least: 1, most: 20 }, '50', '20', 20],
  [{ least: 1, most: 20 }, '-3', '1', 1],
  [{ least: 1, otherwise: 5 }, '', '', 5],
  [{ least: 1, otherwise: 5 }, '0', '5', 5],
  [{ least: 1, otherwise: 5 }, 'abc', '5', 5],
  [{ least: 0 }, '3.7', '3', 3],
  [{ least: 0, decimal: true }, '1.', '1.', 1],
  [{ least: 0, decimal: true }, '1.5', '1.5', 1.5],
  [{ least: 0 }, '0', '0', 0],
])('within %o, "%s" shows "%s" and is %s', (bounds, typed, shown, held) => {
  render(<Held {...bounds} />);
  fireEvent.change(screen.getByLabelText('数量'), { target: { value: typed } });
  expect(screen.getByLabelText<HTMLInputElement>('数量').value).toBe(shown);
  expect(screen.getByRole('status').textContent).toBe(String(held));
});
