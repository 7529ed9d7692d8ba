import { useRef, useState } from 'react';
import type { ChannelForm } from '@/lib/channels/settings';
import { useUnsaved } from '@/lib/use-unsaved';

export type FormProps = {
  form: ChannelForm;
  /** What the form is by the time it is asked, as after a search. */
  latest: () => ChannelForm;
  onChange: (change: Partial<ChannelForm>) => void;
};

/** The form of a channel. Only what was changed in it is kept until it has been sent: the rest may change elsewhere. */
export function useChannelForm(name: string, begin: () => ChannelForm) {
  const { changed, keep, letGo } = useUnsaved<Partial<ChannelForm>>(name);
  const [beginning] = useState(begin);
  const form = { ...beginning, ...changed };
  const typed = useRef(changed);
  const latest = () => ({ ...beginning, ...typed.current });
  const fields: FormProps = {
    form,
    latest,
    onChange(change) {
      typed.current = { ...typed.current, ...change };
      keep(typed.current);
    },
  };
  return { fields, beginning, isChanged: Boolean(changed), letGo };
}
