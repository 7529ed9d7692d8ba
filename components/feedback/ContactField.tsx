/*
 * A text field for contact details, limited to 60, that holds no state of its own: it shows the
 * draft's contact and puts each change back there.
 */
import { TextField } from '@/components/ui';

type Props = {
  label: string;
  placeholder?: string;
  draft: { fields: { contact: string }; put: (changed: { contact: string }) => void };
};

/** How the makers can reach whoever writes to them. */
export const ContactField = ({
  label,
  placeholder = '手机号 / 邮箱 / 微信，方便我们联系您',
  draft,
}: Props) => (
  <TextField
    label={label}
    placeholder={placeholder}
    most={60}
    value={draft.fields.contact}
    onChangeText={(contact) => draft.put({ contact })}
  />
);
