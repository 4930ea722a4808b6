export { OTP_LENGTH, readOneTimeCode } from './one-time-code';
export { OtpInput } from './OtpInput';
