/** The texts of a sheet; rows may differ in length. */
export type Table = string[][];
