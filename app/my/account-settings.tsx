export { AccountSettingsPage as default } from '@/components/account/AccountSettingsPage';
