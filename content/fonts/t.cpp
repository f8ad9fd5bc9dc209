/*
 * Prints, for each font file named as an argument, the error code of opening it and, where that is
 * 0, its metrics and the byte lengths of four tables, 0 for an absent one.
 */
#include <initializer_list>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_TRUETYPE_TABLES_H
#include <hb.h>
#include <hb-ft.h>
#include <cstdio>
int main(int c,char**v){FT_Library l;FT_Init_FreeType(&l);for(int i=1;i<c;i++){FT_Face f;int e=FT_New_Face(l,v[i],0,&f);printf("%s %d",v[i],e);if(!e){printf(" upem %d glyphs %ld asc %d desc %d h %d",f->units_per_EM,f->num_glyphs,f->ascender,f->descender,f->height);FT_ULong n=0;for(const char*t:{"GPOS","GSUB","GDEF","kern"}){n=0;FT_Load_Sfnt_Table(f,FT_MAKE_TAG(t[0],t[1],t[2],t[3]),0,0,&n);printf(" %s %lu",t,n);}}puts("");}}
