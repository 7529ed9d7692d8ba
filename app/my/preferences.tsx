export { PreferencesPage as default } from '@/components/account/PreferencesPage';
