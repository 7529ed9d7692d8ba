export { ContactPage as default } from '@/components/account/ContactPage';
