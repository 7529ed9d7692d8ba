/*
 * Follows one form through an expired sign-in and a change of person, checking whose typing it
 * shows.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { setPerson } from './person';
import { useForm } from './use-unsaved';

test('what one person was writing goes into no form of the next', () => {
  setPerson({ id: 1 });
  const { result, rerender } = renderHook((fields) => useForm('plan', fields), {
    initialProps: { title: '', goal: '' },
  });
  act(() => result.current.put({ title: '民法' }));
  // A field that came later, or begins otherwise by now, shows as it is now.
  rerender({ title: '', goal: '80%' });
  expect(result.current.form).toEqual({ title: '民法', goal: '80%' });
  // An expired sign-in isn't a change of person, so the typing stays.
  act(() => setPerson(null, '登录已过期'));
  expect(result.current.form.title).toBe('民法');
  act(() => setPerson({ id: 2 }));
  act(() => result.current.put({ goal: '60%' }));
  // The second person's change is laid over the form's first values, not over the title that the
  // first one typed.
  expect(result.current.form).toEqual({ title: '', goal: '60%' });
});
