// Does nothing and ends with 0, which main returns by itself.
int main() {}
