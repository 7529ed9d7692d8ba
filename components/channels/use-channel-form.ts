import { useState } from 'react';
import type { ChannelForm } from '@/lib/channels/settings';
import { useForm } from '@/lib/use-unsaved';

export type FormProps = {
  form: ChannelForm;
  /** What the form is by the time it is asked, as after a search. */
  latest: () => ChannelForm;
  onChange: (change: Partial<ChannelForm>) => void;
};

/** The form of a channel. Only what was changed in it is sent: the rest may change elsewhere. */
export function useChannelForm(name: string, begin: () => ChannelForm) {
  const [beginning] = useState(begin);
  const { form, latest, put, isChanged, letGo } = useForm(name, beginning);
  const fields: FormProps = { form, latest, onChange: put };
  return { fields, beginning, isChanged, letGo };
}
